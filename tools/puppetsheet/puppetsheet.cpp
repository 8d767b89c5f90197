// Draws puppets on paper, straight from their SVG sheets, so that whoever makes one sees all of it at a glance. --help says how.
#include "app/command_line.h"
#include "engine/puppet/puppet_player.h"

#include <cairo.h>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <pugixml.hpp>

#include <cstring>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <stdexcept>

using namespace engine;

namespace {

constexpr double Sharpness = 2;  // pixels of a cut-out part for each unit

// One sprite, cut out of its sheet.
struct Drawing {
    cairo_surface_t* picture = nullptr;
    Rect view;   // the sheet's viewBox, y down
    Vec2 pivot;  // y down
};

std::string ReadText(const std::filesystem::path& file) {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// Reads the sprites of one atlas folder, each cut out of the sheet that holds it.
class Sheet {
public:
    explicit Sheet(const std::filesystem::path& folder) {
        for (const auto& entry : std::filesystem::directory_iterator(folder)) {
            if (entry.path().extension() != ".svg") continue;
            const std::string text = ReadText(entry.path());
            pugi::xml_document document;
            if (const auto result = document.load_string(text.c_str()); !result)
                throw std::runtime_error(fmt::format("{}: {}", entry.path().string(), result.description()));
            bool hasVariants = false;
            for (const pugi::xml_node variant : document.document_element().children("variant")) {
                hasVariants = true;
                std::string painted = text;
                for (const pugi::xml_attribute& a : variant.attributes())
                    for (size_t at; (at = painted.find(fmt::format("{{{{{}}}}}", a.name()))) != painted.npos;)
                        painted.replace(at, std::strlen(a.name()) + 4, a.value());
                CutOutSprites(painted, fmt::format("{}/", variant.attribute("name").value()));
            }
            if (!hasVariants) CutOutSprites(text, "");
        }
    }

    const Drawing* Find(const std::string& name) const {
        const auto found = _drawings.find(name);
        return found == _drawings.end() ? nullptr : &found->second;
    }

private:
    // Makes a picture of each sprite in `text`, an SVG, and files it under `prefix` and the sprite's name.
    void CutOutSprites(const std::string& text, const std::string& prefix) {
        pugi::xml_document document;
        document.load_string(text.c_str());
        const pugi::xml_node root = document.document_element();
        std::vector<std::string> names;
        for (const pugi::xml_node group : root.children("g"))
            if (group.attribute("data-sprite")) names.emplace_back(group.attribute("data-sprite").value());
        for (const std::string& name : names) {
            pugi::xml_document single;
            single.reset(document);
            pugi::xml_node svg = single.document_element();
            Drawing drawing;
            std::istringstream(svg.attribute("viewBox").value()) >> drawing.view.x >> drawing.view.y >> drawing.view.w >> drawing.view.h;
            drawing.pivot = drawing.view.Center();
            for (pugi::xml_node group = svg.child("g"); group;) {
                const pugi::xml_node next = group.next_sibling("g");
                if (group.attribute("data-sprite").value() != name) svg.remove_child(group);
                else if (group.attribute("data-pivot"))
                    std::istringstream(group.attribute("data-pivot").value()) >> drawing.pivot.x >> drawing.pivot.y;
                group = next;
            }
            std::ostringstream out;
            single.save(out);
            const std::string picture = out.str();
            GError* error = nullptr;
            RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(picture.data()), picture.size(), &error);
            if (!handle) throw std::runtime_error(fmt::format("{}: {}", name, error->message));
            drawing.picture =
                cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(drawing.view.w * Sharpness), int(drawing.view.h * Sharpness));
            cairo_t* cr = cairo_create(drawing.picture);
            const RsvgRectangle area{0, 0, drawing.view.w * Sharpness, drawing.view.h * Sharpness};
            rsvg_handle_render_document(handle, cr, &area, nullptr);
            cairo_destroy(cr);
            g_object_unref(handle);
            _drawings[prefix + name] = drawing;
        }
    }

    std::map<std::string, Drawing> _drawings;
};

struct Puppet {
    std::string name;
    std::shared_ptr<const PuppetData> data;
    std::shared_ptr<Sheet> sheet;
};

Puppet Load(const std::filesystem::path& file) {
    static std::map<std::string, std::shared_ptr<Sheet>> sheets;
    Puppet puppet{file.stem().string(), PuppetData::Load(file), nullptr};
    auto& sheet = sheets[puppet.data->Sheet()];
    if (!sheet) sheet = std::make_shared<Sheet>(std::filesystem::absolute(file).parent_path().parent_path() / "art" / puppet.data->Sheet());
    puppet.sheet = sheet;
    for (const PuppetPartInfo& part : puppet.data->Parts()) {
        const Drawing* drawing = part.sprite >= 0 && puppet.data->Sprites()[part.sprite] == part.name ? sheet->Find(part.name) : nullptr;
        const Vec2 joint = puppet.data->Bones()[part.bone].joint;
        if (drawing && (joint - Vec2{drawing->pivot.x, -drawing->pivot.y}).Length() > 0.5f)
            std::cerr << fmt::format("{}: \"{}\" has its pivot at {} {}, but hangs on \"{}\" at {} {}\n", puppet.name, part.name,
                drawing->pivot.x, -drawing->pivot.y, puppet.data->Bones()[part.bone].name, joint.x, joint.y);
    }
    return puppet;
}

// Paints the figure with its feet at the context's origin, y down.
void Draw(cairo_t* cr, const Puppet& puppet, PuppetPlayer& player) {
    for (const PuppetPart& part : player.Parts()) {
        const std::string& name = puppet.data->Sprites()[part.sprite];
        const Drawing* drawing = puppet.sheet->Find(name);
        if (!drawing) throw std::runtime_error(fmt::format("{}: no drawing \"{}\"", puppet.name, name));
        const Matrix& m = part.matrix;
        if (std::abs(m.Determinant()) < 1e-6f) continue;
        const cairo_matrix_t placed{m.a, -m.b, -m.c, m.d, m.x, -m.y};
        cairo_save(cr);
        cairo_transform(cr, &placed);
        cairo_translate(cr, drawing->view.x - drawing->pivot.x, drawing->view.y - drawing->pivot.y);
        cairo_scale(cr, 1 / Sharpness, 1 / Sharpness);
        const Color& color = part.color;
        if (color.r < 1 || color.g < 1 || color.b < 1) {
            cairo_push_group(cr);
            cairo_set_source_surface(cr, drawing->picture, 0, 0);
            cairo_paint(cr);
            cairo_set_operator(cr, CAIRO_OPERATOR_MULTIPLY);
            cairo_set_source_rgb(cr, color.r, color.g, color.b);
            cairo_mask_surface(cr, drawing->picture, 0, 0);
            cairo_pop_group_to_source(cr);
        } else {
            cairo_set_source_surface(cr, drawing->picture, 0, 0);
        }
        cairo_set_operator(cr, part.glow ? CAIRO_OPERATOR_ADD : CAIRO_OPERATOR_OVER);
        cairo_pattern_set_filter(cairo_get_source(cr), CAIRO_FILTER_GOOD);
        cairo_paint_with_alpha(cr, color.a);
        cairo_restore(cr);
    }
}

void Write(cairo_t* cr, double x, double y, double size, const std::string& text) {
    cairo_select_font_face(cr, "Dosis", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(cr, size);
    cairo_set_source_rgb(cr, 0.29, 0.18, 0.16);
    cairo_move_to(cr, x, y);
    cairo_show_text(cr, text.c_str());
}

struct Page {
    cairo_surface_t* surface;
    cairo_t* cr;
    Page(double width, double height, bool white)
        : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(std::ceil(width)), int(std::ceil(height)))),
          cr(cairo_create(surface)) {
        if (white) cairo_set_source_rgb(cr, 1, 1, 1);
        else cairo_set_source_rgb(cr, 0.72, 0.66, 0.74);
        cairo_paint(cr);
    }
    void Save(const std::string& file) {
        cairo_destroy(cr);
        if (const auto status = cairo_surface_write_to_png(surface, file.c_str()))
            throw std::runtime_error(fmt::format("{}: {}", file, cairo_status_to_string(status)));
    }
};

// A moment of a clip that is drawn, and the event at that moment, if there is one.
struct Frame {
    float time;
    std::string event;
};

void DrawClips(const std::string& out, const Puppet& puppet, const std::string& only, const std::string& skin, int frames, double scale) {
    const Rect view = puppet.sheet->Find(puppet.data->NeededSprites()[0])->view;
    const double w = view.w * scale, h = view.h * scale + 26;
    std::vector<const PuppetClip*> clips;
    for (const PuppetClip& clip : puppet.data->Clips())
        if (only.empty() || clip.name == only) clips.push_back(&clip);
    if (clips.empty()) throw std::runtime_error(fmt::format("{} has no clip to draw", puppet.name));
    const int columns = only.empty() ? frames : std::min(frames, 8), rowsEach = (frames + columns - 1) / columns;
    Page page(w * columns, h * double(clips.size()) * rowsEach, false);
    for (size_t row = 0; row < clips.size(); ++row) {
        const PuppetClip& clip = *clips[row];
        std::vector<Frame> moments;
        for (int i = 0; i < frames; ++i) moments.push_back({clip.length * float(i) / float(clip.loops ? frames : frames - 1), ""});
        for (const PuppetClip::Event& event : clip.events) {  // draws the nearest frame at the exact time of the event
            Frame* nearest = &moments[0];
            for (Frame& m : moments)
                if (std::abs(m.time - event.time) < std::abs(nearest->time - event.time)) nearest = &m;
            *nearest = {event.time, event.name};
        }
        PuppetPlayer player(puppet.data);
        player.SetSkin(skin);
        player.Play(1, clip.name, clip.loops);
        player.Advance(0.0001f);
        const int warmUp = clip.loops ? int(std::ceil(2 / clip.length)) : 0;  // two seconds, until what swings after the body has settled
        for (int i = 0; i < warmUp * 100; ++i) player.Advance(clip.length / 100);
        float time = 0;
        for (int i = 0; i < frames; ++i) {
            while (time < moments[i].time - 1e-5f) {
                const float step = std::min(0.01f, moments[i].time - time);
                player.Advance(step);
                time += step;
            }
            cairo_t* cr = page.cr;
            cairo_save(cr);
            cairo_translate(cr, w * (i % columns), h * double(int(row) * rowsEach + i / columns));
            cairo_set_source_rgba(cr, 1, 1, 1, (i + row) % 2 ? 0.12 : 0.2);
            cairo_rectangle(cr, 0, 0, w, h);
            cairo_fill(cr);
            Write(cr, 6, h - 7, 15,
                i == 0                     ? fmt::format("{}  {} s", clip.name, clip.length)
                : moments[i].event.empty() ? fmt::format("{:.2f}", time)
                                           : fmt::format("{:.2f} * {}", time, moments[i].event));
            cairo_translate(cr, -view.x * scale, -view.y * scale);
            cairo_scale(cr, scale, scale);
            cairo_set_source_rgba(cr, 0.17, 0.14, 0.28, 0.3);
            cairo_rectangle(cr, view.x, 0, view.w, 2);
            cairo_fill(cr);
            Draw(cr, puppet, player);
            cairo_restore(cr);
        }
    }
    page.Save(out);
}

void DrawCast(const std::string& out, const std::vector<Puppet>& cast, const std::string& clip, const std::string& skin, int columns,
    double scale, bool black) {
    columns = std::min(columns, int(cast.size()));
    double w = 0, top = 0, below = 0;
    for (const Puppet& puppet : cast) {
        const Rect view = puppet.sheet->Find(puppet.data->NeededSprites()[0])->view;
        w = std::max(w, double(view.w) * scale);
        top = std::max(top, -double(view.y) * scale);
        below = std::max(below, double(view.y + view.h) * scale + (black ? 14 : 26));
    }
    const double h = top + below;
    Page page(w * columns, h * double((int(cast.size()) + columns - 1) / columns), black);
    for (size_t i = 0; i < cast.size(); ++i) {
        PuppetPlayer player(cast[i].data);
        player.SetSkin(skin);
        player.Play(1, clip.empty() ? "idle" : clip, clip.empty());
        const PuppetClip* shown = cast[i].data->FindClip(clip);
        const float until = !shown ? 0 : shown->events.empty() ? shown->length / 2 : shown->events[0].time;
        player.Advance(0.0001f);
        for (float time = 0; time < until - 1e-5f; time += 0.01f) player.Advance(std::min(0.01f, until - time));
        cairo_t* cr = page.cr;
        cairo_save(cr);
        cairo_translate(cr, w * double(int(i) % columns), h * double(int(i) / columns));
        Write(cr, 4, h - 4, black ? 11 : 16, cast[i].name);
        const Rect view = cast[i].sheet->Find(cast[i].data->NeededSprites()[0])->view;
        cairo_translate(cr, (w - view.w * scale) / 2 - view.x * scale, top);
        cairo_scale(cr, scale, scale);
        cairo_push_group(cr);
        Draw(cr, cast[i], player);
        cairo_pattern_t* figure = cairo_pop_group(cr);
        if (black) {
            cairo_set_source_rgb(cr, 0, 0, 0);
            cairo_mask(cr, figure);
        } else {
            cairo_set_source(cr, figure);
            cairo_paint(cr);
        }
        cairo_pattern_destroy(figure);
        cairo_restore(cr);
    }
    page.Save(out);
}

}  // namespace

int main(int argc, char** argv) try {
    std::string clip, skin;
    bool cast = false, black = false;
    int frames = 0, columns = 12;
    double scale = 0;
    CommandLine line(
        "puppetsheet [options] out.png a.puppet\npuppetsheet --cast | --silhouette [options] out.png a.puppet b.puppet…\n"
        "Draws a puppet's clips, each as a strip of pictures; one with an event tells its name. Or how many puppets stand side by side, "
        "with\n"
        "--clip in the moment of its first event.");
    line.Switch("--cast", "all of them side by side", cast)
        .Switch("--silhouette", "the same in black, 96 pixels high: can they be told apart?", black)
        .Option("--clip", "NAME", "only this one", clip)
        .Option("--skin", "NAME", "dressed like that", skin)
        .Option("--frames", "10", "pictures of a clip", frames)
        .Option("--columns", "12", "puppets in a row", columns)
        .Option("--scale", "0.4", "of the picture", scale)
        .SetWordCount(2);
    if (const auto end = line.Read(argc, argv)) return *end;
    const std::vector<std::string>& files = line.words;
    cast |= black;
    if (!cast && files.size() > 2) return std::cerr << "Several puppets are drawn with --cast.\n", 2;
    std::vector<Puppet> puppets;
    for (size_t i = 1; i < files.size(); ++i) puppets.push_back(Load(files[i]));
    if (cast) DrawCast(files[0], puppets, clip, skin, std::max(columns, 1), scale > 0 ? scale : black ? 96.0 / 375 : 0.7, black);
    else DrawClips(files[0], puppets[0], clip, skin, std::max(frames > 0 ? frames : clip.empty() ? 10 : 16, 2), scale > 0 ? scale : 0.4);
    return 0;
} catch (const std::exception& error) {
    std::cerr << "puppetsheet: " << error.what() << '\n';
    return 1;
}
