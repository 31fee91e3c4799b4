using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Components that animate 2D characters, cards and flags.</summary>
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
        // The fade-in of the shader ("_CC") falls from 1 to 0 within two seconds. The sorting orders, 1 and 2, grow by the offset of 5.
        control.SetCurShowAnimCharacterObj(character);
        control.StarPlayAnimCharacterMeshRender();
        GameLoop.Step(0.5f);
        Assert.Equal((0.75f, 0.75f), (ShaderValue(0, "_CC"), ShaderValue(1, "_CC")));
        Assert.Equal([1 + 5, 2 + 5], meshes.Select(static mesh => mesh.SortingOrder));

        // A negative value is ignored.
        control.SetMeshRenderProperValue(-1f, "_CC");
        Assert.Equal(0.75f, ShaderValue(0, "_CC"));

        control.ResetMeshMatRender();
        control.ResetMeshBodyDepth();
        control.SetMeshBodyColor(Color.Black);
        Assert.Equal((0f, 1f), (ShaderValue(0, "_CC"), ShaderValue(1, "_Alphaintensive")));
        Assert.Equal((1, Color.Black), (meshes[0].SortingOrder, meshes[1].Color));

        // An offset of 1 replaces the sorting orders instead of changing them.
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
        // White means that the flag has no colours, so the call changes nothing.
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
            return MathF.Abs(MathF.Round(look.GetFloat("_LerpSwitch"), 3));
        }
    }

    [Fact]
    public void First_pose_of_a_new_animation_is_visible_immediately()
    {
        // The clip lets the object fall from a height of 5. The height is checked before the next frame.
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
        // The delay uses the smoothed frame time, which first has to reach 0.1 seconds.
        for (var i = 0; i < 60; i++) GameLoop.Step(0.1f);

        // An object without an animation cannot play a clip.
        AnimationScheduleManager.PlayAnimation(new("bare"), 0f, "nod");
        Assert.Equal(["Null reference"], Errors);
        Assert.True(AnimationScheduleManager.IsEmpty());

        // The delay ends in the middle of the second frame. One of the objects is destroyed before.
        AnimationScheduleManager.PlayAnimation(moved, 0.15f, "nod");
        AnimationScheduleManager.PlayAnimation(gone, 0.15f, "nod");
        EngineObject.DestroyNow(gone);
        GameLoop.Step(0.1f);
        Assert.Equal((0f, false), (moved.Transform.LocalPosition.X, AnimationScheduleManager.IsEmpty()));
        GameLoop.Step(0.1f);
        // The clip was 0.05 s late, skipped the time of this frame (0.1 s), and then played for 0.1 s.
        Assert.Equal(0.05f + 0.1f + 0.1f, moved.Transform.LocalPosition.X, 3);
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
