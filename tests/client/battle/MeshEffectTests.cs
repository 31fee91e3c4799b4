using Trelm.Battle;

namespace Trelm.Tests;

public sealed class MeshEffectTests : RunTest
{
    readonly GameObject effect = new("effect");
    readonly PropertyBlock shown = new();

    GameObject Below(GameObject parent, string name)
    {
        var piece = new GameObject(name);
        piece.Transform.SetParent(parent.Transform);
        return piece;
    }

    [Fact]
    public void A_root_plays_pauses_stops_and_times_all_below_it()
    {
        var piece = Below(effect, "piece");
        piece.Transform.LocalPosition = new(0f, 1f, 0f);
        piece.Add<FX_Transition>(made => (made.Delay, made.Duration, made.Target, made.Addition) = (0.5f, 1f, new(0f, 10f, 0f), true));
        piece.Add<FX_Scale>(made => (made.EndSize1, made.EndSize2) = (new(3f), new(3f)));
        var particles = Below(effect, "sparks").Add<ParticleSystem>();
        var root = effect.Add<FX_Root>();
        float Height() => MathF.Round(piece.Transform.LocalPosition.Y, 3);

        GameLoop.Step(0.25f);
        Assert.Equal((1f, 3f), (Height(), piece.Transform.LocalScale.X));
        // the frame in which the delay runs out counts whole
        GameLoop.Step(1f);
        Assert.Equal(11f, Height());
        root.Pause();
        GameLoop.Step(1f);
        Assert.Equal((11f, true), (Height(), particles.IsPaused));
        root.Stop();
        GameLoop.Step(1f);
        Assert.Equal((1f, 0f, false), (Height(), piece.Transform.LocalScale.X, particles.IsPlaying));

        root.speed = 2f;
        root.Restart();
        GameLoop.Step(0.24f);
        Assert.Equal((1f, 2f), (Height(), particles.SimulationSpeed));
        GameLoop.Step(0.25f);
        Assert.Equal(6f, Height(), 0);
        root.Restart();
        Assert.Equal((1f, 0f), (Height(), piece.Transform.LocalScale.X));
    }

    [Fact]
    public void Stopping_what_was_never_shown_leaves_it_in_its_place()
    {
        var hidden = Below(effect, "hidden");
        hidden.SetActive(false);
        hidden.Transform.LocalPosition = Vector3.One;
        hidden.Add<FX_Transition>();
        effect.Add<FX_Root>().Stop();
        Assert.Equal(Vector3.One, hidden.Transform.LocalPosition);
    }

    [Fact]
    public void Delays_count_one_after_another_and_anew_in_each_use_of_the_effect()
    {
        effect.SetActive(false);
        effect.Add<FX_Root>();
        var late = Below(effect, "late");
        late.Add<FX_DelayActive>(made => made.Delay = 0.45f);
        var later = Below(late, "later");
        later.Add<FX_DelayActive>(made => made.Delay = 0.45f);
        (bool, bool) Shown() => (late.ActiveInHierarchy, later.ActiveInHierarchy);

        // given back while the first waits, then while the second does, then not at all
        foreach (var tenths in (int[])[3, 8, 12])
        {
            effect.SetActive(true);
            for (var i = 0; i < tenths; i++)
            {
                Assert.Equal((i >= 5, i >= 10), Shown());
                GameLoop.Step(0.1f);
            }
            effect.SetActive(false);
        }
        GameLoop.Step(1f);
        Assert.Equal((false, false), Shown());
    }

    [Theory]
    [InlineData(FX_Billboard.BillboardMode.Billboard, 3f, 4f, 12f)]
    [InlineData(FX_Billboard.BillboardMode.StretchedBillboard, 3f, 4f, 0f)]
    [InlineData(FX_Billboard.BillboardMode.VerticalBillboard, 3f, 0f, 12f)]
    [InlineData(FX_Billboard.BillboardMode.HorizontalBillboard, 0f, 1f, 0f)]
    public void A_picture_faces_the_camera_as_its_mode_allows(FX_Billboard.BillboardMode mode, float x, float y, float z)
    {
        new GameObject("camera").Add<Camera>(camera => camera.IsMain = true).Transform.Position = new(3f, 4f, 12f);
        effect.Add<FX_Billboard>(made => made.Mode = mode);
        GameLoop.Step(0.1f);
        Assert.Equal(0f, Vector3.Distance(new Vector3(x, y, z).Normalised(), effect.Transform.Forward), 0.001f);
    }

    [Theory]
    [InlineData(true, 75f, 2f, 3f)]
    [InlineData(false, 60f, 1.5f, 2f)]
    public void A_piece_moves_turns_and_grows_by_its_target_or_to_it(bool isAdded, float turn, float height, float size)
    {
        var piece = Below(effect, "piece").Transform;
        (piece.LocalPosition, piece.LocalEuler, piece.LocalScale) = (Vector3.UnitY, new(0f, 30f, 0f), new(2f, 2f, 2f));
        piece.Object.Add<FX_Transition>(made => (made.Duration, made.Target, made.Addition) = (1f, new(0f, 2f, 0f), isAdded));
        piece.Object.Add<FX_Rotation>(made => (made.Duration, made.Target, made.Addition) = (1f, new(0f, 90f, 0f), isAdded));
        piece.Object.Add<FX_ScaleXYZ>(made => (made.Duration, made.Target, made.Addition, made.CurveX) = (1f, new(2f), isAdded, Curve.Straight((0f, 0f), (1f, 0f))));
        for (var use = 0; use < 2; use++)
        {
            GameLoop.Step(0.5f);
            Assert.Equal((height, turn, new Vector3(2f, size, size)), (piece.LocalPosition.Y, MathF.Round(piece.LocalEuler.Y), piece.LocalScale));
            piece.Object.SetActive(false);
            piece.Object.SetActive(true);
            Assert.Equal((1f, 30f, new Vector3(2f)), (piece.LocalPosition.Y, MathF.Round(piece.LocalEuler.Y), piece.LocalScale));
        }
    }

    [Fact]
    public void Pieces_differ_from_use_to_use()
    {
        RandomSource.Seed(1);
        var piece = Below(effect, "piece").Transform;
        piece.Object.Add<FX_Scale>(made => (made.Duration, made.EndSize1, made.EndSize2) = (1f, new(1f), new(2f)));
        piece.Object.Add<FX_Rotation>(made =>
            (made.Duration, made.RandomStartRotation, made.RandomEndRotation, made.ZStartRotation, made.ZEndRotation) = (1f, true, true, new(10f, 20f), new(30f, 90f)));
        HashSet<(float, float, float)> seen = [];
        for (var use = 0; use < 5; use++)
        {
            var start = piece.LocalEuler.Z;
            GameLoop.Step(1f);
            seen.Add((start, piece.LocalEuler.Z, piece.LocalScale.X));
            piece.Object.SetActive(false);
            piece.Object.SetActive(true);
        }
        Assert.Equal((5, 5, 5), (seen.DistinctBy(static use => use.Item1).Count(), seen.DistinctBy(static use => use.Item2).Count(), seen.DistinctBy(static use => use.Item3).Count()));
        Assert.All(seen, static use => Assert.True(use is { Item1: >= 10f and <= 20f, Item2: >= 30f and <= 90f, Item3: >= 1f and <= 2f }, $"{use}"));
    }

    [Fact]
    public void Shader_values_follow_their_curves_on_the_renderer()
    {
        effect.Add<MeshRenderer>();
        var sheet = new CustomProp_TextureSheet { Active = true, Duration = 1f, TileX = 4, TileY = 4, StartFrame = 1, EndFrame = 1, FrameCount = 8 };
        var transfer = effect.Add<FX_CustomPropertiesTransfer>(made =>
        {
            made.m_CustomPropColorList =
            [
                new() { Id = 1, Duration = new(1f), Loop = true, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade() },
                new() { Id = 2, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Gradient = Fade() },
            ];
            made.m_CustomPropFloatList = [new() { Id = 5, Delay = 0.3f, Value = 7f }, new() { Id = 6, Duration = 10f, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve, Curve = Curve.Straight((0f, 0f), (1f, 1f)) }];
            made.m_CustomPropVector4List = [new() { Id = 7, ValueX = 2f, ModeY = FX_CustomPropertiesTransfer.ControlMode.Curve }];
            made.m_CustomPropUV = new() { Active = true, Speed = new(1f, 0f) };
            made.m_CustomPropTextureSheet = sheet;
        });
        Show(0.25f);
        Assert.Equal((0.75f, 0f), (shown.GetColor("_TintColor").A, shown.GetColor("_Color").A));
        Assert.Equal((0f, new Vector4(2f, 1f, 0f, 0f)), (shown.GetFloat("_Intensity"), shown.GetVector("_Params")));
        Assert.Equal(new Vector4(0.25f, 0.25f, 0.5f, 0.75f), shown.GetVector("_MainTex_ST"));

        Show(1f);
        Assert.Equal((0.75f, 0f), (shown.GetColor("_TintColor").A, shown.GetFloat("_Intensity")));
        // the last picture stays
        Assert.Equal(new Vector4(0.25f, 0.25f, 0f, 0.25f), shown.GetVector("_MainTex_ST"));

        (sheet.Active, transfer.speed) = (false, 2f);
        Show(0.5f);
        Assert.Equal((7f, new Vector4(1f, 1f, 2.25f, 0f)), (shown.GetFloat("_Intensity"), shown.GetVector("_MainTex_ST")));
        // the next use begins anew
        effect.SetActive(false);
        effect.SetActive(true);
        Show(0.25f);
        Assert.Equal((0f, 0.05f, new Vector4(1f, 1f, 0.5f, 0f)), (shown.GetFloat("_Intensity"), shown.GetFloat("_EmissionGain"), shown.GetVector("_MainTex_ST")));
        Assert.Empty(Errors);

        static Gradient Fade() => new() { Alphas = [new(1f, 0f), new(0f, 1f)] };

        void Show(float delta)
        {
            GameLoop.Step(delta);
            effect.Get<MeshRenderer>()!.GetBlock(shown);
        }
    }
}
