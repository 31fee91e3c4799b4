using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests effects that consist of meshes. Curves control their position, rotation, size and colour over time.</summary>
public sealed class MeshEffectTests : RunTest
{
    readonly GameObject effect = new("effect");
    readonly PropertyBlock shaderValues = new();

    static GameObject AddChild(GameObject parent, string name)
    {
        var child = new GameObject(name);
        child.Transform.SetParent(parent.Transform);
        return child;
    }

    [Fact]
    public void Root_controls_all_parts_and_particles_of_an_effect()
    {
        const float Start = 1f, Rise = 10f, FullSize = 3f;
        var part = AddChild(effect, "part");
        part.Transform.LocalPosition = new(0f, Start, 0f);
        // The part waits for half a second and then rises within one second. With Addition, the target is relative to the start.
        part.Add<FX_Transition>(transition =>
        {
            transition.Delay = 0.5f;
            transition.Duration = 1f;
            transition.Target = new(0f, Rise, 0f);
            transition.Addition = true;
        });
        // The part has a size of 0 at first. It grows without a delay and a duration, so it has its full size from the first frame on.
        part.Add<FX_Scale>(scale =>
        {
            scale.EndSize1 = new(FullSize);
            scale.EndSize2 = new(FullSize);
        });
        var particles = AddChild(effect, "sparks").Add<ParticleSystem>();
        var root = effect.Add<FX_Root>();
        float Height() => MathF.Round(part.Transform.LocalPosition.Y, 3);

        GameLoop.Step(0.25f);
        Assert.Equal((Start, FullSize), (Height(), part.Transform.LocalScale.X));
        // The delay ends in this frame. The part still moves for the whole second of the frame, so it arrives.
        GameLoop.Step(1f);
        Assert.Equal(Start + Rise, Height());

        // A paused effect stays as it is. A stopped one returns to its beginning.
        root.Pause();
        GameLoop.Step(1f);
        Assert.Equal((Start + Rise, true), (Height(), particles.IsPaused));
        root.Stop();
        GameLoop.Step(1f);
        Assert.Equal((Start, 0f, false), (Height(), part.Transform.LocalScale.X, particles.IsPlaying));

        // At double speed, the delay takes 0.25 seconds and the movement 0.5 seconds. So the second frame is half of the movement.
        root.speed = 2f;
        root.Restart();
        GameLoop.Step(0.24f);
        Assert.Equal((Start, 2f), (Height(), particles.SimulationSpeed));
        GameLoop.Step(0.25f);
        Assert.Equal(Start + Rise / 2f, Height(), precision: 0);
        root.Restart();
        Assert.Equal((Start, 0f), (Height(), part.Transform.LocalScale.X));
    }

    [Fact]
    public void Part_that_was_never_shown_keeps_its_position_when_the_effect_stops()
    {
        // Stopping an effect returns each part to its original position. The effect has not changed this part before, so it must record the
        // position first.
        var hidden = AddChild(effect, "hidden");
        hidden.SetActive(false);
        hidden.Transform.LocalPosition = Vector3.One;
        hidden.Add<FX_Transition>();
        effect.Add<FX_Root>().Stop();
        Assert.Equal(Vector3.One, hidden.Transform.LocalPosition);
    }

    [Fact]
    public void Delay_starts_after_that_of_the_parent_and_again_in_each_use()
    {
        effect.SetActive(false);
        effect.Add<FX_Root>();
        var parent = AddChild(effect, "parent");
        parent.Add<FX_DelayActive>(delay => delay.Delay = 0.45f);
        var child = AddChild(parent, "child");
        child.Add<FX_DelayActive>(delay => delay.Delay = 0.45f);
        (bool, bool) AreVisible() => (parent.ActiveInHierarchy, child.ActiveInHierarchy);

        // A frame takes 0.1 seconds, so each delay ends after 5 frames. Release the effect after 3 frames (during the delay of the parent),
        // after 8 frames (during the delay of the child), and after 12 frames (when both delays are over).
        foreach (var frameCount in (int[])[3, 8, 12])
        {
            effect.SetActive(true);
            for (var frame = 0; frame < frameCount; frame++)
            {
                var isParentVisible = frame >= 5;
                var isChildVisible = frame >= 5 + 5;
                Assert.Equal((isParentVisible, isChildVisible), AreVisible());
                GameLoop.Step(0.1f);
            }
            effect.SetActive(false);
        }
        GameLoop.Step(1f);
        Assert.Equal((false, false), AreVisible());
    }

    [Theory]
    [InlineData(FX_Billboard.BillboardMode.Billboard, 3f, 4f, 12f)]             // Faces the camera at (3, 4, 12).
    [InlineData(FX_Billboard.BillboardMode.StretchedBillboard, 3f, 4f, 0f)]     // Turns only about the z axis.
    [InlineData(FX_Billboard.BillboardMode.VerticalBillboard, 3f, 0f, 12f)]     // Stays upright.
    [InlineData(FX_Billboard.BillboardMode.HorizontalBillboard, 0f, 1f, 0f)]    // Always faces upwards.
    public void Billboard_turns_to_the_camera_as_far_as_its_mode_allows(FX_Billboard.BillboardMode mode, float x, float y, float z)
    {
        new GameObject("camera").Add<Camera>(camera => camera.IsMain = true).Transform.Position = new(3f, 4f, 12f);
        effect.Add<FX_Billboard>(billboard => billboard.Mode = mode);
        GameLoop.Step(0.1f);
        var expectedForward = new Vector3(x, y, z).Normalised();
        Assert.Equal(0f, Vector3.Distance(expectedForward, effect.Transform.Forward), 0.001f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Target_replaces_the_original_place_or_is_added_to_it(bool isAdded)
    {
        // The original values and the targets.
        const float Height = 1f, Angle = 30f, Size = 2f;
        const float TargetHeight = 2f, TargetAngle = 90f, TargetSize = 2f;
        var part = AddChild(effect, "part").Transform;
        part.LocalPosition = new(0f, Height, 0f);
        part.LocalEuler = new(0f, Angle, 0f);
        part.LocalScale = new(Size);
        part.Object.Add<FX_Transition>(transition =>
        {
            transition.Duration = 1f;
            transition.Target = new(0f, TargetHeight, 0f);
            transition.Addition = isAdded;
        });
        part.Object.Add<FX_Rotation>(rotation =>
        {
            rotation.Duration = 1f;
            rotation.Target = new(0f, TargetAngle, 0f);
            rotation.Addition = isAdded;
        });
        part.Object.Add<FX_ScaleXYZ>(scale =>
        {
            scale.Duration = 1f;
            scale.Target = new(TargetSize);
            scale.Addition = isAdded;
            // This curve stays at 0, so the size along the X axis does not change.
            scale.CurveX = Curve.Straight((0f, 0f), (1f, 0f));
        });
        for (var use = 0; use < 2; use++)
        {
            // After half of the time, each value is in the middle between its start and its end.
            GameLoop.Step(0.5f);
            var middleSize = Middle(Size, TargetSize);
            AssertPlace(Middle(Height, TargetHeight), Middle(Angle, TargetAngle), new(Size, middleSize, middleSize));
            // The next use starts from the original values.
            part.Object.SetActive(false);
            part.Object.SetActive(true);
            AssertPlace(Height, Angle, new(Size));
        }

        float Middle(float start, float target)
        {
            var end = isAdded ? start + target : target;
            return (start + end) / 2f;
        }

        void AssertPlace(float expectedHeight, float expectedAngle, Vector3 expectedScale) =>
            Assert.Equal(
                (expectedHeight, expectedAngle, expectedScale),
                (part.LocalPosition.Y, MathF.Round(part.LocalEuler.Y), part.LocalScale));
    }

    [Fact]
    public void Random_values_are_chosen_again_in_each_use()
    {
        RandomSource.Seed(1);
        // Within a second, the part grows to a random size between 1 and 2. It also turns about the Z axis, from a random angle to another.
        var part = AddChild(effect, "part").Transform;
        part.Object.Add<FX_Scale>(scale =>
        {
            scale.Duration = 1f;
            scale.EndSize1 = new(1f);
            scale.EndSize2 = new(2f);
        });
        part.Object.Add<FX_Rotation>(rotation =>
        {
            rotation.Duration = 1f;
            rotation.RandomStartRotation = true;
            rotation.RandomEndRotation = true;
            rotation.ZStartRotation = new(10f, 20f);
            rotation.ZEndRotation = new(30f, 90f);
        });
        // A set keeps equal values only once, so it has 5 entries only if all 5 uses have different values.
        HashSet<float> startAngles = [], endAngles = [], sizes = [];
        for (var use = 0; use < 5; use++)
        {
            startAngles.Add(part.LocalEuler.Z);
            GameLoop.Step(1f);
            endAngles.Add(part.LocalEuler.Z);
            sizes.Add(part.LocalScale.X);
            part.Object.SetActive(false);
            part.Object.SetActive(true);
        }
        Assert.Equal((5, 5, 5), (startAngles.Count, endAngles.Count, sizes.Count));
        Assert.All(startAngles, static angle => Assert.InRange(angle, 10f, 20f));
        Assert.All(endAngles, static angle => Assert.InRange(angle, 30f, 90f));
        Assert.All(sizes, static size => Assert.InRange(size, 1f, 2f));
    }

    [Fact]
    public void Shader_properties_follow_their_curves()
    {
        effect.Add<MeshRenderer>();
        // A texture with 4 by 4 pictures, numbered from 0 at the top left. The animation shows 8 of them within a second.
        var sheet = new CustomProp_TextureSheet
        {
            Active = true, Duration = 1f, TileX = 4, TileY = 4, FrameCount = 8,
            // The first picture is chosen at random from this range. Here, it is always picture 1, so the last one is picture 8.
            StartFrame = 1, EndFrame = 1,
        };
        // These ids are indices in FX_Const.SerializedIDToPropID, which lists the properties of the shader.
        const int TintColor = 1, MainColor = 2, Intensity = 5, EmissionGain = 6, Params = 7;
        const float IntensityAfterDelay = 7f;
        var transfer = effect.Add<FX_CustomPropertiesTransfer>(transfer =>
        {
            transfer.m_CustomPropColorList =
            [
                new()
                {
                    Id = TintColor, Duration = new(1f), Loop = true,
                    Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade(),
                },
                // This gradient has no duration, so its last colour applies at once.
                new() { Id = MainColor, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade() },
            ];
            var rising = Curve.Straight((0f, 0f), (1f, 1f));
            transfer.m_CustomPropFloatList =
            [
                new() { Id = Intensity, Delay = 0.3f, Value = IntensityAfterDelay },
                new() { Id = EmissionGain, Duration = 10f, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Curve = rising },
            ];
            // X is constant. Y follows a curve from 0 to 1 without a duration, so the last value of the curve applies at once.
            transfer.m_CustomPropVector4List = [new() { Id = Params, ValueX = 2f, ModeY = FX_CustomPropertiesTransfer.ControlMode.Curve }];
            transfer.m_CustomPropUV = new() { Active = true, Speed = new(1f, 0f) };
            transfer.m_CustomPropTextureSheet = sheet;
        });
        // Both colours fade from opaque to transparent. For _TintColor, this takes a second, so a quarter of it is over. The fade of _Color
        // has no duration, so this colour is already transparent.
        Step(0.25f);
        Assert.Equal((0.75f, 0f), (shaderValues.GetColor("_TintColor").A, shaderValues.GetColor("_Color").A));
        // The intensity has a delay of 0.3 seconds, which is not over yet.
        Assert.Equal((0f, new Vector4(2f, 1f, 0f, 0f)), (shaderValues.GetFloat("_Intensity"), shaderValues.GetVector("_Params")));

        // The animation begins with picture 1 and changes the picture every eighth of a second. Each change comes slightly late, so that
        // the last picture is still visible at the end. So after 0.25 seconds, picture 2 is not replaced yet. The top row begins with
        // picture 0, so picture 2 is in its third column.
        Assert.Equal(Picture(column: 2, rowFromBottom: 3), shaderValues.GetVector("_MainTex_ST"));

        // After another second, the gradient has repeated and shows the same colour again.
        Step(1f);
        Assert.Equal(0.75f, shaderValues.GetColor("_TintColor").A);
        // The delay of the intensity has ended within this frame, but its value is set only from the next frame on.
        Assert.Equal(0f, shaderValues.GetFloat("_Intensity"));
        // The animation is over, so its last picture stays visible. This is picture 8. As the first two of the four rows contain the
        // pictures 0 to 7, picture 8 is the first one in the third row from the top.
        Assert.Equal(Picture(column: 0, rowFromBottom: 1), shaderValues.GetVector("_MainTex_ST"));

        // The texture also moves by one width per second, but this is visible only without the animation of the pictures.
        sheet.Active = false;
        // At double speed, half a second counts as a whole one.
        transfer.speed = 2f;
        Step(0.5f);
        // The texture has moved in all three frames.
        var movedTexture = new Vector4(1f, 1f, 0.25f + 1f + 1f, 0f);
        Assert.Equal((IntensityAfterDelay, movedTexture), (shaderValues.GetFloat("_Intensity"), shaderValues.GetVector("_MainTex_ST")));

        // The next use starts from the beginning, still at double speed. So a step of 0.25 seconds counts as 0.5 seconds. The curve of the
        // emission takes 10 seconds, and the texture moves by one width per second.
        effect.SetActive(false);
        effect.SetActive(true);
        Step(0.25f);
        Assert.Equal((0f, 0.5f / 10f), (shaderValues.GetFloat("_Intensity"), shaderValues.GetFloat("_EmissionGain")));
        Assert.Equal(new Vector4(1f, 1f, 0.5f, 0f), shaderValues.GetVector("_MainTex_ST"));
        Assert.Empty(Errors);

        // Returns the scale and the offset that select one of the 4 by 4 pictures. Columns and rows are counted from 0.
        static Vector4 Picture(int column, int rowFromBottom) => new(1f / 4f, 1f / 4f, column / 4f, rowFromBottom / 4f);

        static Gradient Fade() => new() { Alphas = [new(1f, 0f), new(0f, 1f)] };

        // Runs a frame and reads the values that the renderer has then.
        void Step(float seconds)
        {
            GameLoop.Step(seconds);
            effect.Get<MeshRenderer>()!.GetBlock(shaderValues);
        }
    }
}
