// Objects that hold each other, references to their elements, deleting, overwriting, resizing and
// collecting: every order of a few steps, each beside a model that says what must be left.
#include <gtest/gtest.h>

#include <array>
#include <vector>

#include "objects/containers/list_objects.h"
#include "tests/unit/objects/object_script.h"

namespace {

constexpr int None = -1;

// Arrays by number, what their elements refer to, and who refers to them from outside.
struct Model {
    struct Array {
        std::vector<int> elements;
        bool deleted = false;
    };
    struct Place {
        int array = None;
        size_t element = 0;
        bool gone = false;  // the array lost the element meanwhile
    };

    int Live(int array) const { return array != None && !arrays[array].deleted ? array : None; }
    void Resize(int array, size_t size) {
        if (reference.array == array && reference.element >= size) reference.gone = true;
        arrays[array].elements.resize(size, None);
    }
    bool HasReference() const { return !reference.gone && Live(reference.array) != None; }
    int CountReachable() const {
        std::vector<int> pending = {a, b, reference.array};
        std::vector<bool> seen(arrays.size());
        int count = 0;
        while (!pending.empty()) {
            const int array = Live(pending.back());
            pending.pop_back();
            if (array == None || seen[array]) continue;
            seen[array] = true;
            ++count;
            const std::vector<int>& elements = arrays[array].elements;
            pending.insert(pending.end(), elements.begin(), elements.end());
        }
        return count;
    }

    std::vector<Array> arrays;
    int a = None, b = None;  // variables
    Place reference;         // a variable that refers to an element
};

class World {
  public:
    // False when the step has nothing to work on.
    bool Do(int step) {
        ZymObjectInterface* object = a_.GetData() ? a_.data->Object() : nullptr;
        const int array = model_.Live(model_.a);
        switch (step) {
            case 0:
                return New();
            case 1:
                b_.SetData(nullptr, a_.data);
                model_.b = model_.a;
                return true;
            case 2:
                return Store(object, array, 1, b_, model_.b);
            case 3:
                return Store(object, array, 2, a_, model_.a);
            case 4:
                return Refer(object, array);
            case 5:
                return StoreThroughReference();
            case 6:
                a_.SetData(nullptr, Plain(0).cell);
                model_.a = None;
                return true;
            case 7:
            case 8:
                return Resize(object, array, step == 7 ? 1 : 20);
            case 9:
                if (!object) return false;
                DeleteZymObject(nullptr, object);
                model_.arrays[array].deleted = true;
                return true;
            case 10:
                CollectGarbage();
                return true;
            default:
                CollectAllGarbage();
                EXPECT_EQ(CountLiveObjects(), model_.CountReachable());
                return true;
        }
    }
    static constexpr int StepCount = 12;

    void Check() {
        EXPECT_EQ(NumberOf(a_.GetData()), model_.Live(model_.a));
        EXPECT_EQ(NumberOf(b_.GetData()), model_.Live(model_.b));
        if (!reference_.data) return;
        DPKTSTR* value = DereferencePointer(nullptr, reference_.data, false, nullptr);
        const Model::Place& place = model_.reference;
        EXPECT_EQ(NumberOf(value),
                  model_.HasReference()
                      ? model_.Live(model_.arrays[place.array].elements[place.element])
                      : None);
    }

  private:
    bool New() {
        auto* array = new ZymFixedArrayObject;
        array->SetUpCount(nullptr, 2, 0);
        array->increment = static_cast<int32_t>(model_.arrays.size());  // arrays have no use for it
        a_.SetData(nullptr, Plain(array).cell);
        model_.a = static_cast<int>(model_.arrays.size());
        model_.arrays.push_back({{None, None}});
        return true;
    }
    bool Store(ZymObjectInterface* object, int array, size_t position, EVarData& source, int value) {
        if (!object || model_.arrays[array].elements.size() < position || !source.data) return false;
        DataPacket index(Plain(static_cast<int>(position)).cell), content(source.data);
        EXPECT_EQ(ObjectCall(object)->SetValueByIndex(nullptr, &index, &content), 0);
        model_.arrays[array].elements[position - 1] = value;
        return true;
    }
    bool Refer(ZymObjectInterface* object, int array) {
        if (!object || model_.arrays[array].elements.size() < 2) return false;
        DataPacket index(Plain(2).cell), result;
        EXPECT_EQ(ObjectCall(object)->GetValueByIndex(nullptr, &index, &result), 0);
        if (result.packet->IsNull()) return false;  // nothing was ever written to the array
        reference_.SetData(nullptr, result.packet);
        model_.reference = {array, 1};
        return true;
    }
    bool StoreThroughReference() {
        if (!reference_.data || !b_.data) return false;
        const int32_t status = AssignThroughPointer(nullptr, reference_.data,
                                                    DuplicateDataPacket(b_.data), false);
        EXPECT_EQ(status, model_.HasReference() ? 0 : Status::InternalError);
        const Model::Place& place = model_.reference;
        if (!status) model_.arrays[place.array].elements[place.element] = model_.b;
        return true;
    }
    bool Resize(ZymObjectInterface* object, int array, int size) {
        if (!object) return false;
        DataPacket name(MakeResultVarName(nullptr, nullptr, "Size")), value(Plain(size).cell);
        EXPECT_EQ(ObjectCall(object)->SetValueByProperty(nullptr, &name, &value), 0);
        model_.Resize(array, size);
        return true;
    }
    static int NumberOf(const DPKTSTR* value) {
        ZymObjectInterface* object = value ? value->Object() : nullptr;
        return object ? static_cast<ZymFixedArrayObject*>(object)->increment : None;
    }

    EVarData a_, b_, reference_;
    Model model_;
};

// The first steps make two arrays that know each other; the others come in every order.
TEST(EveryOrder, LeavesWhatIsReferredTo) {
    engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
    constexpr int length = 5;
    std::array<int, length> steps{};
    int worlds = 0;
    for (bool more = true; more && !testing::Test::HasFailure(); ++worlds) {
        size_t used = 0;
        {
            World world;
            for (int step : {0, 1, 0, 2}) world.Do(step);
            bool goesOn = true;
            while (goesOn && used < steps.size()) {
                goesOn = world.Do(steps[used++]);
                world.Check();
            }
        }
        CollectAllGarbage();
        EXPECT_EQ(CountLiveObjects(), 0);
        EXPECT_EQ(CountLivePackets(), 0);
        if (testing::Test::HasFailure())
            for (size_t i = 0; i < used; ++i) ADD_FAILURE() << "step " << steps[i];
        // A step without effect needs no followers.
        std::fill(steps.begin() + used, steps.end(), World::StepCount - 1);
        more = false;
        for (size_t i = steps.size(); i-- > 0 && !more;) {
            steps[i] = (steps[i] + 1) % World::StepCount;
            more = steps[i] != 0;
        }
    }
    EXPECT_GT(worlds, 10000);
    engineServices = {};
}

}  // namespace
