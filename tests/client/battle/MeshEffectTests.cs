using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Effects that consist of meshes, which curves move, turn, scale and colour.</summary>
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
        var part = AddChild(effect, "part");
        part.Transform.LocalPosition = new(0f, 1f, 0f);
        part.Add<FX_Transition>(transition =>
        {
            transition.Delay = 0.5f;
            transition.Duration = 1f;
            transition.Target = new(0f, 10f, 0f);
            transition.Addition = true;
        });
        part.Add<FX_Scale>(scale =>
        {
            scale.EndSize1 = new(3f);
            scale.EndSize2 = new(3f);
        });
        var particles = AddChild(effect, "sparks").Add<ParticleSystem>();
        var root = effect.Add<FX_Root>();
        float Height() => MathF.Round(part.Transform.LocalPosition.Y, 3);

        GameLoop.Step(0.25f);
        Assert.Equal((1f, 3f), (Height(), part.Transform.LocalScale.X));
        // The whole frame in which the delay ends counts as movement.
        GameLoop.Step(1f);
        Assert.Equal(11f, Height());
        root.Pause();
        GameLoop.Step(1f);
        Assert.Equal((11f, true), (Height(), particles.IsPaused));
        root.Stop();
        GameLoop.Step(1f);
        Assert.Equal((1f, 0f, false), (Height(), part.Transform.LocalScale.X, particles.IsPlaying));

        // At double speed, the delay takes 0.25 seconds and the movement 0.5 seconds.
        root.speed = 2f;
        root.Restart();
        GameLoop.Step(0.24f);
        Assert.Equal((1f, 2f), (Height(), particles.SimulationSpeed));
        GameLoop.Step(0.25f);
        Assert.Equal(6f, Height(), 0);
        root.Restart();
        Assert.Equal((1f, 0f), (Height(), part.Transform.LocalScale.X));
    }

    [Fact]
    public void Part_that_was_never_shown_keeps_its_position_when_the_effect_stops()
    {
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

        // The effect is released during the first delay, then during the second one, and then after both.
        foreach (var frameCount in (int[])[3, 8, 12])
        {
            effect.SetActive(true);
            for (var frame = 0; frame < frameCount; frame++)
            {
                Assert.Equal((frame >= 5, frame >= 10), AreVisible());
                GameLoop.Step(0.1f);
            }
            effect.SetActive(false);
        }
        GameLoop.Step(1f);
        Assert.Equal((false, false), AreVisible());
    }

    [Theory]
    [InlineData(FX_Billboard.BillboardMode.Billboard, 3f, 4f, 12f)]
    [InlineData(FX_Billboard.BillboardMode.StretchedBillboard, 3f, 4f, 0f)]
    [InlineData(FX_Billboard.BillboardMode.VerticalBillboard, 3f, 0f, 12f)]
    [InlineData(FX_Billboard.BillboardMode.HorizontalBillboard, 0f, 1f, 0f)]
    public void Billboard_turns_to_the_camera_as_far_as_its_mode_allows(FX_Billboard.BillboardMode mode, float x, float y, float z)
    {
        new GameObject("camera").Add<Camera>(camera => camera.IsMain = true).Transform.Position = new(3f, 4f, 12f);
        effect.Add<FX_Billboard>(billboard => billboard.Mode = mode);
        GameLoop.Step(0.1f);
        Assert.Equal(0f, Vector3.Distance(new Vector3(x, y, z).Normalised(), effect.Transform.Forward), 0.001f);
    }

    [Theory]
    [InlineData(true, 75f, 2f, 3f)]
    [InlineData(false, 60f, 1.5f, 2f)]
    public void Target_replaces_the_original_place_or_is_added_to_it(bool isAdded, float angle, float height, float size)
    {
        var part = AddChild(effect, "part").Transform;
        part.LocalPosition = Vector3.UnitY;
        part.LocalEuler = new(0f, 30f, 0f);
        part.LocalScale = new(2f, 2f, 2f);
        part.Object.Add<FX_Transition>(transition =>
        {
            transition.Duration = 1f;
            transition.Target = new(0f, 2f, 0f);
            transition.Addition = isAdded;
        });
        part.Object.Add<FX_Rotation>(rotation =>
        {
            rotation.Duration = 1f;
            rotation.Target = new(0f, 90f, 0f);
            rotation.Addition = isAdded;
        });
        part.Object.Add<FX_ScaleXYZ>(scale =>
        {
            scale.Duration = 1f;
            scale.Target = new(2f);
            scale.Addition = isAdded;
            // This curve stays at 0, so the size along the X axis does not change.
            scale.CurveX = Curve.Straight((0f, 0f), (1f, 0f));
        });
        for (var use = 0; use < 2; use++)
        {
            GameLoop.Step(0.5f);
            AssertPlace(height, angle, new(2f, size, size));
            part.Object.SetActive(false);
            part.Object.SetActive(true);
            AssertPlace(1f, 30f, new(2f));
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
        var sheet = new CustomProp_TextureSheet
        {
            Active = true, Duration = 1f, TileX = 4, TileY = 4, StartFrame = 1, EndFrame = 1, FrameCount = 8,
        };
        // The ids are indices in FX_Const.SerializedIDToPropID.
        var transfer = effect.Add<FX_CustomPropertiesTransfer>(transfer =>
        {
            transfer.m_CustomPropColorList =
            [
                new() { Id = 1, Duration = new(1f), Loop = true, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade() },
                new() { Id = 2, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade() },
            ];
            var rising = Curve.Straight((0f, 0f), (1f, 1f));
            transfer.m_CustomPropFloatList =
            [
                new() { Id = 5, Delay = 0.3f, Value = 7f },
                new() { Id = 6, Duration = 10f, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Curve = rising },
            ];
            transfer.m_CustomPropVector4List = [new() { Id = 7, ValueX = 2f, ModeY = FX_CustomPropertiesTransfer.ControlMode.Curve }];
            transfer.m_CustomPropUV = new() { Active = true, Speed = new(1f, 0f) };
            transfer.m_CustomPropTextureSheet = sheet;
        });
        Step(0.25f);
        Assert.Equal((0.75f, 0f), (shaderValues.GetColor("_TintColor").A, shaderValues.GetColor("_Color").A));
        Assert.Equal((0f, new Vector4(2f, 1f, 0f, 0f)), (shaderValues.GetFloat("_Intensity"), shaderValues.GetVector("_Params")));
        Assert.Equal(new Vector4(0.25f, 0.25f, 0.5f, 0.75f), shaderValues.GetVector("_MainTex_ST"));

        Step(1f);
        Assert.Equal((0.75f, 0f), (shaderValues.GetColor("_TintColor").A, shaderValues.GetFloat("_Intensity")));
        // The last picture of the texture stays visible.
        Assert.Equal(new Vector4(0.25f, 0.25f, 0f, 0.25f), shaderValues.GetVector("_MainTex_ST"));

        sheet.Active = false;
        transfer.speed = 2f;
        Step(0.5f);
        Assert.Equal((7f, new Vector4(1f, 1f, 2.25f, 0f)), (shaderValues.GetFloat("_Intensity"), shaderValues.GetVector("_MainTex_ST")));
        // The next use starts from the beginning.
        effect.SetActive(false);
        effect.SetActive(true);
        Step(0.25f);
        Assert.Equal((0f, 0.05f), (shaderValues.GetFloat("_Intensity"), shaderValues.GetFloat("_EmissionGain")));
        Assert.Equal(new Vector4(1f, 1f, 0.5f, 0f), shaderValues.GetVector("_MainTex_ST"));
        Assert.Empty(Errors);

        static Gradient Fade() => new() { Alphas = [new(1f, 0f), new(0f, 1f)] };

        // Runs a frame and reads the values that the renderer has then.
        void Step(float seconds)
        {
            GameLoop.Step(seconds);
            effect.Get<MeshRenderer>()!.GetBlock(shaderValues);
        }
    }
}
