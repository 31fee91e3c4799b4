using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the components that animate 2D characters, cards and flags.</summary>
public sealed class FigureControlTests : RunTest
{
    readonly PropertyBlock block = new();

    [Fact]
    public void Meshes_of_a_character_fade_and_change_colour_and_order_together()
    {
        GameObject character = new("character"), meshRoot = new("Mesh");
        meshRoot.Transform.SetParent(character.Transform);
        SpriteMeshInstance[] meshes = [AddMesh(1), AddMesh(2)];
        var control = new GameObject("control").Add<NPCCharacterAnimCtrl>(static added =>
        {
            added.ShowAnimCurve = Curve.Straight((0f, 1f), (2f, 0f));
            added.StartSetDepth = true;
            added.MeshDepthOffset = 5;
        });
        // The curve lets the shader's value for the fade fall from 1 to 0 within two seconds. The sorting orders, 1 and 2, grow by the
        // offset of 5.
        const string Fade = "_CC", Opacity = "_Alphaintensive";
        control.SetCurShowAnimCharacterObj(character);
        control.StarPlayAnimCharacterMeshRender();
        GameLoop.Step(0.5f);
        Assert.Equal((0.75f, 0.75f), (ShaderValue(0, Fade), ShaderValue(1, Fade)));
        Assert.Equal([1 + 5, 2 + 5], meshes.Select(static mesh => mesh.SortingOrder));

        // A negative value is ignored.
        control.SetMeshRenderProperValue(-1f, Fade);
        Assert.Equal(0.75f, ShaderValue(0, Fade));

        // The character gets its normal look and its first sorting orders again, and then another colour.
        control.ResetMeshMatRender();
        control.ResetMeshBodyDepth();
        control.SetMeshBodyColor(Color.Black);
        Assert.Equal((0f, 1f), (ShaderValue(0, Fade), ShaderValue(1, Opacity)));
        Assert.Equal((1, Color.Black), (meshes[0].SortingOrder, meshes[1].Color));

        // Only values from 2 on are offsets. With the value 1, all meshes get the sorting order 1.
        control.MeshDepthOffset = 1;
        control.SetCurShowAnimCharacterObj(character);
        GameLoop.Step(0.1f);
        Assert.Equal([1, 1], meshes.Select(static mesh => mesh.SortingOrder));

        SpriteMeshInstance AddMesh(int sortingOrder)
        {
            var part = new GameObject("part");
            part.Transform.SetParent(meshRoot.Transform);
            return part.Add<SpriteMeshInstance>(added => added.SortingOrder = sortingOrder);
        }

        float ShaderValue(int meshIndex, string name)
        {
            meshes[meshIndex].GetBlock(block);
            return MathF.Round(block.GetFloat(name), 3);
        }
    }

    [Fact]
    public void Flag_shows_the_emblem_and_the_colours_of_its_guild()
    {
        var image = new GameObject("flag").Add<UIImage>();
        var flag = image.Object.Add<GuildFlagMatRender>();
        Material cloth = new(Shader.Find("Lit"));
        Texture2D emblem = new(1, 1);
        flag.SetMatMaskTexture(emblem);
        flag.SetMatMaskTextureColor(Color.Red, Color.Blue);
        image.onDraw!(cloth);
        // White stands for a colour that is not set. If one of the two is not set, the flag keeps both of its colours.
        flag.SetMatMaskTextureColor(Color.White, Color.Green);
        image.onDraw(cloth);
        Assert.Equal((Color.Red, Color.Blue, emblem), (cloth.GetColor("_Color1"), cloth.GetColor("_Color2"), cloth.GetTexture("_MaskTex")));
    }

    [Fact]
    public void Card_brightens_step_by_step()
    {
        var image = new GameObject("card").Add<UIImage>();
        var card = image.Object.Add<CardResearchAnimCtrl>();
        Material look = new(Shader.Find("Lit"));
        Texture2D picture = new(1, 1);
        card.SetTexture(picture);
        card.SetToDark();
        Assert.Equal(1f, Draw());

        // The darkness decreases by 0.2 each time the card is drawn.
        card.PlayToBright();
        Assert.Equal([0.8f, 0.6f, 0.4f, 0.2f, 0f, 0f], Enumerable.Range(0, 6).Select(_ => Draw()));
        Assert.Same(picture, look.MainTexture);

        // Draws the card, and returns how dark it is.
        float Draw()
        {
            image.onDraw!(look);
            return MathF.Round(look.GetFloat("_LerpSwitch"), 3);
        }
    }

    [Fact]
    public void First_pose_of_a_new_animation_is_visible_immediately()
    {
        // The clip lets the object fall from a height of 5. The object must be at this height at once, even before the next frame.
        var thing = new GameObject("thing");
        thing.SetActive(false);
        var track = new ClipTrack { Member = "position", Curves = [new(), Curve.Straight((0f, 5f), (1f, 0f)), new()] };
        thing.Add<Animation>(added => added.Clips = [new() { Name = "fall", Length = 1f, Tracks = [track] }]);
        thing.Add<PlayAnimFirstSampleCtrl>();
        thing.SetActive(true);
        Assert.Equal(5f, thing.Transform.LocalPosition.Y);
    }

    [Fact]
    public void Late_clip_skips_the_missed_time()
    {
        // The clip moves an object by 1 per second, so its position tells the time of the clip.
        var track = new ClipTrack { Member = "position", Curves = [Curve.Straight((0f, 0f), (10f, 10f)), new(), new()] };
        var clip = new AnimationClip { Name = "nod", Length = 10f, Tracks = [track] };
        GameObject moved = Add(), gone = Add();
        // The delay uses the smoothed frame time, which first has to reach the length of these frames.
        const float Frame = 0.1f;
        for (var i = 0; i < 60; i++) GameLoop.Step(Frame);

        // An object without an animation cannot play a clip.
        AnimationScheduleManager.PlayAnimation(new("bare"), 0f, "nod");
        Assert.Equal(["Null reference"], Errors);
        Assert.True(AnimationScheduleManager.IsEmpty());

        // The delay ends in the middle of the second frame. One of the objects is destroyed before.
        const float Delay = 1.5f * Frame;
        AnimationScheduleManager.PlayAnimation(moved, Delay, "nod");
        AnimationScheduleManager.PlayAnimation(gone, Delay, "nod");
        EngineObject.DestroyNow(gone);
        GameLoop.Step(Frame);
        Assert.Equal((0f, false), (moved.Transform.LocalPosition.X, AnimationScheduleManager.IsEmpty()));
        GameLoop.Step(Frame);
        // The clip starts half a frame late, so it skips this time. It also skips one frame more than necessary. This is kept, because the
        // delays in scripts may be adapted to it. Then the clip plays for the length of this frame.
        const float MissedTime = 2f * Frame - Delay, ExtraTime = Frame, PlayedTime = Frame;
        Assert.Equal(MissedTime + ExtraTime + PlayedTime, moved.Transform.LocalPosition.X, 3);
        Assert.True(AnimationScheduleManager.IsEmpty());

        GameObject Add()
        {
            var target = new GameObject("target");
            target.Add<Animation>(added =>
            {
                added.Clips = [clip];
                added.PlayAutomatically = false;
            });
            return target;
        }
    }
}
