#include "fingers.h"

using namespace engine;

namespace {

struct LayoutTest : WidgetTest {
    Object* AddChild(Object& parent, Vec2 size) {
        Object* o = Object::Make("child", &parent);
        o->SetSizeDelta(size);
        return o;
    }
    // The position of an object's lower left corner, seen from the lower left corner of its parent.
    static Vec2 Corner(const Object& o) { return o.LocalPlace() * o.LocalRect().Low() - o.Parent()->LocalRect().Low(); }
};

TEST_F(LayoutTest, ARowFollowsItsChildren) {
    Row& row = Put<Row>({500, 500}, {100, 100});
    row.spacing = 10;
    row.low = {5, 0};
    Object* a = AddChild(row.Owner(), {40, 40});
    Object* b = AddChild(row.Owner(), {60, 100});
    a->SetAnchors({1, 1}, {1, 1});
    Play(0.02);
    EXPECT_FLOAT_EQ(row.Owner().Size().x, 115);
    EXPECT_EQ(Corner(*a), (Vec2{5, 30}));
    EXPECT_EQ(Corner(*b), (Vec2{55, 0}));
    a->SetActive(false);
    Play(0.02);
    EXPECT_EQ(Corner(*b), (Vec2{5, 0}));
    b->SetSize({30, 30});
    Play(0.02);
    EXPECT_FLOAT_EQ(row.Owner().Size().x, 35);
}

// The second and the fourth button are shown in place of the first three.
TEST_F(LayoutTest, ARowNoticesAnySwap) {
    Row& row = Put<Row>({500, 500}, {0, 40});
    std::vector<Object*> buttons;
    for (int i = 0; i < 4; ++i) buttons.push_back(AddChild(row.Owner(), {40, 40}));
    buttons[3]->SetActive(false);
    Play(0.05);
    buttons[0]->SetActive(false);
    buttons[2]->SetActive(false);
    buttons[3]->SetActive(true);
    Play(0.05);
    EXPECT_EQ(Corner(*buttons[1]), (Vec2{0, 0}));
    EXPECT_EQ(Corner(*buttons[3]), (Vec2{40, 0}));
}

TEST_F(LayoutTest, AColumnOfColumnsIsRightAtOnce) {
    Column& outer = Put<Column>({500, 500}, {100, 0});
    Object* inner = AddChild(outer.Owner(), {100, 0});
    inner->Add<Column>();
    AddChild(*inner, {100, 30});
    AddChild(*inner, {100, 30});
    Object* last = AddChild(outer.Owner(), {100, 40});
    outer.Arrange();
    EXPECT_FLOAT_EQ(outer.Owner().Size().y, 100);
    EXPECT_EQ(Corner(*inner), (Vec2{0, 40}));
    EXPECT_EQ(Corner(*last), (Vec2{0, 0}));
}

TEST_F(LayoutTest, AGridCentresItsLastLine) {
    Grid& grid = Put<Grid>({500, 500}, {320, 0});
    grid.gap = {10, 10};
    std::vector<Object*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(AddChild(grid.Owner(), {1, 1}));
    grid.Arrange();
    EXPECT_FLOAT_EQ(grid.Owner().Size().y, 210);
    EXPECT_EQ(Corner(*cells[0]), (Vec2{0, 110}));
    EXPECT_EQ(Corner(*cells[3]), (Vec2{110, 0}));
}

// Ten thousand rows cost as many objects as fit into the view.
TEST_F(WidgetTest, ALongListKeepsOnlyTheRowsInSight) {
    Write("row", "<object size='300 90'><Text name='label'/></object>");
    Object* frame = Object::Make("list", &game.Interface());
    frame->SetSizeDelta({300, 500});
    auto* view = frame->Add<ScrollView>();
    Object* content = Object::Make("content", frame);
    content->SetSizeDelta({300, 0});
    view->_content = content;
    auto* list = frame->Add<RecycledList>();
    list->row = "row";
    list->spacing = 10;
    int filled = 0;
    list->Show(10'000, [&](Object& row, int index) {
        ++filled;
        row.SetName(std::to_string(index));
    });
    game.Step(0.02);
    EXPECT_LE(content->Children().size(), 7u);
    ASSERT_TRUE(list->RowAt(4));
    EXPECT_EQ(list->RowAt(4)->Name(), "4");
    const int before = filled;
    view->MoveBy({0, 110});
    game.Step(0.02);
    EXPECT_EQ(filled, before + 1) << "a row that stays in sight is not filled again";
    list->ScrollTo(5000);
    ASSERT_TRUE(list->RowAt(5000));
    EXPECT_EQ(list->RowAt(5000)->Name(), "5000");
    EXPECT_NEAR(list->RowAt(5000)->WorldRect().Center().y, frame->WorldRect().Center().y, 50)
        << "in the middle, as far as whole rows allow";
    EXPECT_FALSE(list->RowAt(3));
    const float above = content->WorldRect().Top() - frame->WorldRect().Top(), row = list->rowHeight + list->spacing;
    EXPECT_NEAR(std::remainder(above, row), 0, 0.5f) << "the first row in sight is cut";
    list->Show(2, [](Object& row, int index) { row.SetName("new " + std::to_string(index)); });
    game.Step(0.02);
    ASSERT_TRUE(list->RowAt(1));
    EXPECT_EQ(list->RowAt(1)->Name(), "new 1");
    EXPECT_FALSE(list->RowAt(2));
}

}  // namespace
