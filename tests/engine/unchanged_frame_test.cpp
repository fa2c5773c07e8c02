/*
 * Checks that drawing an unchanged scene a second time takes no memory from the heap. The global
 * operator new is replaced by one that counts its calls, a scene with several kinds of nodes is
 * drawn twice, and the count is compared around the second frame.
 */
#include <gtest/gtest.h>

#include "circle.h"
#include "engine/drawing/batch_builder.h"
#include "engine/engine.h"
#include "engine/scene/test_stage.h"

// The sanitizers replace the memory allocator themselves, so this test cannot replace it to count allocations.
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

namespace {

// Kept per thread, so that allocations by other threads do not disturb the comparison.
thread_local std::size_t allocationCount = 0;

}  // namespace

void* operator new(std::size_t size) {
    ++allocationCount;
    // Using malloc avoids calling this operator again, and it obliges the operators below to use
    // free.
    if (void* room = std::malloc(size)) return room;
    throw std::bad_alloc();
}
void operator delete(void* room) noexcept { std::free(room); }
void operator delete(void* room, std::size_t) noexcept { std::free(room); }

namespace engine {
namespace {

TEST(UnchangedFrame, IsDrawnWithoutAllocatingMemory) {
    setAssetsFolder(TEST_DATA "/assets");
    TestStage stage;
    const auto root = create<Layer>();
    const auto list = create<ScrollContainer>(Size{100, 100}, Size{100, 100});
    const auto mask = create<ClippingNode>(makeCircle(30));
    const auto ring = create<ProgressNode>(Sprite::fromFile("star.png"), ProgressNode::Shape::Ring);
    const auto turned = NineSlice::fromFile("evening.png");
    ring->setPercentage(60);
    turned->setRotation(20);
    turned->setGlobalZ(1);
    mask->addChild(Sprite::fromFile("photo.jpg"));
    for (const Ref<Node>& node :
         {Ref<Node>(turned), Ref<Node>(mask), Ref<Node>(ring), Ref<Node>(create<Label>("Cut off"))}) {
        list->addChild(node);
    }
    root->addChild(list);
    stage.show(root);

    BatchBuilder batcher;
    const auto makeFrame = [&] {
        stage.step(0.03f);
        batcher.buildBatches(*root, visibleSize(), 1);
    };
    // The first frame may allocate what the second one can use again.
    makeFrame();
    const std::size_t before = allocationCount;
    makeFrame();
    EXPECT_EQ(allocationCount - before, 0u);
    // One mask after two frames shows that the clipping took part and that masks do not pile up.
    EXPECT_EQ(batcher.masks().size(), 1u);
}

}  // namespace
}  // namespace engine

#endif
