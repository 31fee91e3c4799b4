using System.Text;
using Trelm.Sample.Build;

namespace Trelm.Tests;

/// <summary>Tests the animation clips of models that are written as text, as the sample's models are.</summary>
public sealed class ModelClipTests : RunTest
{
    [Fact]
    public void Meshes_of_a_model_share_the_bones_that_clips_move()
    {
        // The parts of the model belong to two meshes: the turret and its gun to "TankTurret", all others to "TankHull". The clip turns the
        // turret. The turret is also rotated around all axes, because this can cause rounding errors. They must not make the file invalid.
        var writer = new BundleWriter("models");
        writer.Add("assets/tank.glb", ModelText.ToGlb(Encoding.UTF8.GetBytes("""
            {
              "parts": {
                "Hull": {
                  "mesh": "TankHull", "position": [0, 1, 0],
                  "parts": {
                    "Deck": { "shape": "box", "parts": { "Hatch": { "shape": "box" } } },
                    "Turret": {
                      "mesh": "TankTurret", "shape": "box", "rotation": [-90, 17, 33], "position": [0, 1, 0],
                      "parts": { "Gun": { "shape": "tube" } }
                    }
                  }
                }
              },
              "clips": { "Aim": { "Turret": { "rotation": [[0, 0, 90, 0]] } } }
            }
            """)));
        writer.Write(Folder + "/models");
        var bundle = Bundle.Open(Folder + "/models")!;
        var tank = bundle.Load<GameObject>("assets/tank.glb")!.Transform;
        var hull = tank.Find("TankHull")!.Get<SkinnedMeshRenderer>()!;
        var turret = tank.Find("TankTurret")!.Get<SkinnedMeshRenderer>()!;

        // The model has two bones: its root, and the turret, which the clip moves. Both meshes list both of them.
        Assert.Equal(["Hull", "Turret"], hull.Bones.Select(bone => bone!.Name));
        Assert.Equal(hull.Bones, turret.Bones);

        // Each vertex has the index of the bone that moves it: 0 for the hull, and 1 for the turret.
        Assert.All(hull.Mesh!.Bones.Span.ToArray(), bones => Assert.Equal(0f, bones.X));
        Assert.All(turret.Mesh!.Bones.Span.ToArray(), bones => Assert.Equal(1f, bones.X));
        bundle.Unload();
    }

    [Fact]
    public void The_clips_of_a_model_move_its_parts()
    {
        // Within one second, the clip turns the gun by 90 degrees and moves it from x = 1 to x = 3. Each entry of a clip is a time,
        // followed by x, y and z.
        var writer = new BundleWriter("models");
        writer.Add("assets/tank.glb", ModelText.ToGlb(Encoding.UTF8.GetBytes("""
            {
              "parts": { "Hull": { "shape": "box", "parts": { "Gun": { "shape": "box", "position": [1, 0, 0] } } } },
              "clips": { "Aim": { "Gun": { "rotation": [[0, 0, 0, 0], [1, 0, 90, 0]], "position": [[0, 1, 0, 0], [1, 3, 0, 0]] } } }
            }
            """)));
        writer.Write(Folder + "/models");
        var bundle = Bundle.Open(Folder + "/models")!;
        var tank = GameObject.Copy(bundle.Load<GameObject>("assets/tank.glb")!);
        var gun = tank.GetBelow<Transform>()!.Find("Hull/Gun")!;

        // The path of a clip consists of the path of its model, "#", and the name of the clip in lower case.
        Assert.Equal("Aim", bundle.Load<AnimationClip>("assets/tank.glb#aim")!.Name);
        Assert.True(tank.Get<Animation>()!.Play());

        // After half a second, the gun is halfway.
        GameLoop.Step(0.5f);
        Assert.Equal(2f, gun.LocalPosition.X, 4);
        Assert.Equal(45f, gun.LocalEuler.Y, 2);
        bundle.Unload();

        // The clip was destroyed together with its bundle, so it must not move the gun any more.
        GameLoop.Step(0.1f);
        Assert.Equal(2f, gun.LocalPosition.X, 4);
    }
}
