#pragma once
// A small stage for widgets, and fingers that move over it.
#include <gtest/gtest.h>

#include "engine/game.h"
#include "engine/input.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "support/bare_assets.h"
#include "support/fresh_folder.h"

class WidgetTest : public testing::Test {
protected:
    const FreshFolder folder;
    engine::Game game{{.assets = MakeBareAssets(folder.path), .art = BINARY_DIR "/art"}};

    void Write(const std::string& key, const std::string& xml) { folder.Write("views/" + key + ".xml", xml); }
    template <class T>
    T& Make(const std::string& xml) {
        Write("made", xml);
        return *game.GetTemplates().Make("made", &game.Interface())->GetBelow<T>();
    }

    // A widget on the interface; the position is its middle, seen from the screen's lower left.
    template <class T>
    T& Put(engine::Vec2 middle, engine::Vec2 size, engine::Object* parent = nullptr) {
        engine::Object* o = engine::Object::Make("widget", parent ? parent : &game.Interface());
        o->SetAnchors({0, 0}, {0, 0});
        o->SetSizeDelta(size);
        o->JumpTo(middle);
        return *o->Add<T>();
    }
    void Send(engine::InputEvent::Kind kind, engine::Vec2 at = {}, std::string text = {}) {
        engine::InputEvent e;
        e.kind = kind;
        e.position = at;
        e.text = std::move(text);
        game.GetInput().Handle(e);
    }
    void Down(engine::Vec2 at) { Send(engine::InputEvent::Kind::Down, at); }
    void Move(engine::Vec2 at) { Send(engine::InputEvent::Kind::Move, at); }
    void Up(engine::Vec2 at) { Send(engine::InputEvent::Kind::Up, at); }
    void Tap(engine::Vec2 at) {  // waits first, so that two taps are no double tap
        Play(0.32);
        Down(at);
        Up(at);
    }
    void Play(double seconds) {
        for (double t = 0; t < seconds - 1e-9; t += 1.0 / 60) game.Step(1.0 / 60);
    }
};
