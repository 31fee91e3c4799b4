using Trelm.UI;

namespace Trelm.Tests;

public sealed class FigureControlTests : RunTest
{
    readonly PropertyBlock block = new();

    [Fact]
    public void A_drawn_figure_fades_in_and_is_coloured_and_sorted_as_one()
    {
        GameObject figure = new("figure"), root = new("Mesh");
        root.Transform.SetParent(figure.Transform);
        SpriteMeshInstance[] pieces = [.. Enumerable.Range(1, 2).Select(order =>
        {
            var piece = new GameObject("piece");
            piece.Transform.SetParent(root.Transform);
            return piece.Add<SpriteMeshInstance>(made => made.SortingOrder = order);
        })];
        var figures = new GameObject("control").Add<NPCCharacterAnimCtrl>(made => (made.ShowAnimCurve, made.StartSetDepth, made.MeshDepthOffset) = (Curve.Straight((0f, 1f), (2f, 0f)), true, 5));
        figures.SetCurShowAnimCharacterObj(figure);
        figures.StarPlayAnimCharacterMeshRender();
        GameLoop.Step(0.5f);
        Assert.Equal((0.75f, 0.75f), (Value(0, "_CC"), Value(1, "_CC")));
        Assert.Equal([6, 7], pieces.Select(piece => piece.SortingOrder));

        figures.SetMeshRenderProperValue(-1f, "_CC");
        Assert.Equal(0.75f, Value(0, "_CC"));
        figures.ResetMeshMatRender();
        figures.ResetMeshBodyDepth();
        figures.SetMeshBodyColor(Color.Black);
        Assert.Equal((0f, 1f, 1, Color.Black), (Value(0, "_CC"), Value(1, "_Alphaintensive"), pieces[0].SortingOrder, pieces[1].Color));

        figures.MeshDepthOffset = 1;
        figures.SetCurShowAnimCharacterObj(figure);
        GameLoop.Step(0.1f);
        Assert.Equal([1, 1], pieces.Select(piece => piece.SortingOrder));

        float Value(int piece, string name)
        {
            pieces[piece].GetBlock(block);
            return MathF.Round(block.GetFloat(name), 3);
        }
    }

    [Fact]
    public void A_flag_takes_the_emblem_and_colours_of_its_guild()
    {
        var image = new GameObject("flag").Add<UIImage>();
        var flag = image.Object.Add<GuildFlagMatRender>();
        Material cloth = new(Shader.Find("Lit"));
        Texture2D emblem = new(1, 1);
        flag.SetMatMaskTexture(emblem);
        flag.SetMatMaskTextureColor(Color.Red, Color.Blue);
        image.onDraw!(cloth);
        // white is no colour
        flag.SetMatMaskTextureColor(Color.White, Color.Green);
        image.onDraw(cloth);
        Assert.Equal((Color.Red, Color.Blue, emblem), (cloth.GetColor("_Color1"), cloth.GetColor("_Color2"), cloth.GetTexture("_MaskTex")));
    }

    [Fact]
    public void A_card_brightens_step_by_step()
    {
        var image = new GameObject("card").Add<UIImage>();
        var card = image.Object.Add<CardResearchAnimCtrl>();
        Material look = new(Shader.Find("Lit"));
        Texture2D picture = new(1, 1);
        card.SetTexture(picture);
        card.SetToDark();
        Assert.Equal(1f, Draw());
        card.PlayToBright();
        Assert.Equal([0.8f, 0.6f, 0.4f, 0.2f, 0f, 0f], Enumerable.Range(0, 6).Select(_ => Draw()));
        Assert.Same(picture, look.MainTexture);

        float Draw()
        {
            image.onDraw!(look);
            return MathF.Abs(MathF.Round(look.GetFloat("_LerpSwitch"), 3));
        }
    }

    [Fact]
    public void What_begins_to_play_shows_its_first_picture_at_once()
    {
        var thing = new GameObject("thing");
        thing.SetActive(false);
        thing.Add<Animation>(made => made.Clips = [new() { Name = "fall", Length = 1f, Tracks = [new() { Member = "position", Curves = [new(), Curve.Straight((0f, 5f), (1f, 0f)), new()] }] }]);
        thing.Add<PlayAnimFirstSampleCtrl>();
        thing.SetActive(true);
        Assert.Equal(5f, thing.Transform.LocalPosition.Y);
    }

    [Fact]
    public void A_late_clip_starts_where_it_would_have_been()
    {
        var clip = new AnimationClip { Name = "nod", Length = 10f, Tracks = [new() { Member = "position", Curves = [Curve.Straight((0f, 0f), (10f, 10f)), new(), new()] }] };
        var (moved, gone) = (Add(), Add());
        // until the smoothed time has settled
        for (var i = 0; i < 60; i++) GameLoop.Step(0.1f);
        AnimationScheduleManager.PlayAnimation(new("bare"), 0f, "nod");
        Assert.Equal(["Null reference"], Errors);
        Assert.True(AnimationScheduleManager.IsEmpty());
        AnimationScheduleManager.PlayAnimation(moved, 0.15f, "nod");
        AnimationScheduleManager.PlayAnimation(gone, 0.15f, "nod");
        EngineObject.DestroyNow(gone);
        GameLoop.Step(0.1f);
        Assert.Equal((0f, false), (moved.Transform.LocalPosition.X, AnimationScheduleManager.IsEmpty()));
        GameLoop.Step(0.1f);
        // 0.05 s late, one frame ahead, and played on in this one
        Assert.Equal(0.25f, moved.Transform.LocalPosition.X, 3);
        Assert.True(AnimationScheduleManager.IsEmpty());

        GameObject Add()
        {
            var target = new GameObject("target");
            target.Add<Animation>(made => (made.Clips, made.PlayAutomatically) = ([clip], false));
            return target;
        }
    }
}
