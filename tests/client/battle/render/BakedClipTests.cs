using System.Text;
using Trelm.Battle;
using Trelm.Sample.Build;

namespace Trelm.Tests.Battle;

public sealed class BakedClipTests : RunTest
{
    /// <summary>Three bones and the one that never moves: 16 pixels a pose.</summary>
    const string Tank = """
        {
          "parts": {
            "Hull": {
              "position": [0, 1, 0],
              "parts": {
                "Deck": { "shape": "box" },
                "Turret": { "position": [0, 1, -0.5], "rotation": [-90, 0, 0], "parts": { "Lid": { "shape": "box", "parts": { "Gun": { "position": [0, 0, 2], "parts": { "Tube": { "shape": "tube" } } } } } } }
              }
            }
          },
          "clips": {
            "Aim": { "Hull": { "position": [[0, 0, 1, 0], [0.1, 3, 1, 0]] }, "Turret": { "rotation": [[0, -90, 0, 0], [0.1, -90, 0, 90]] } },
            "Jolt": { "Hull": { "position": [[0, 0, 2, 0], [0.01, 0, 2, 0]] } }
          }
        }
        """;

    [Theory]
    [InlineData(1f, 255, 255, 1f)]
    [InlineData(-1f, 0, 0, -1f)]
    [InlineData(0f, 127, 255, -1f / 65535f)]    // one step below
    public void A_number_takes_two_channels(float value, int high, int low, float read)
    {
        AnimationDataSet.EncodeQFloat(value, out var first, out var second);
        Assert.Equal((high, low), ((int)MathF.Round(first * 255f), (int)MathF.Round(second * 255f)));
        AnimationDataSet.DecodeQFloat(first, second, out var decoded);
        Assert.Equal(read, decoded, 1e-6f);
    }

    [Fact]
    public void Bones_are_where_the_clip_put_them()
    {
        var data = Bake(Folder, Tank, width: 32);
        Assert.Equal(["EmptyBoneIdentity", "Hull", "Turret", "Gun"], data.GetBoneNames());
        Assert.Equal([-1f, -1f, 1f, 1f], data.m_isOffSpringOfMainWeapon);
        Assert.Equal((2, 2, 1), (data.turretBoneIdx, data.GetParentBoneIdx("Lid"), data.GetParentBoneIdx("Turret")));

        // two poses fill a row; the next clip goes on in it, and the shortest one has a pose, too
        Assert.Equal((3, 1), (data.GetFrameCount(0), data.GetFrameCount(1)));
        Assert.Equal([new(0f, 0f), new(16f, 0f), new(0f, 1f), new(16f, 1f)], Enumerable.Range(0, 3).Select(frame => data.GetFrameData(0, frame)).Append(data.GetFrameData(1, 0)));

        // halfway from the second to the third pose, half of the clip is over
        data.GetBoneTransform(3, 0, 1, 0, 2, 0.5f, out var position, out var rotation);
        var gun = Matrix.Place(position, rotation, Vector3.One) * data.GetInvBindPose(3);
        var expected = Matrix.Place(new(1.5f, 1f, 0f), Quaternion.Identity, Vector3.One) * Matrix.Place(new(0f, 1f, -0.5f), Rotation.Euler(-90f, 0f, 45f), Vector3.One);
        Assert.True(Vector3.Distance(expected.Point(new(0f, 0f, 2f)), gun.Translation) < 0.03f, $"{gun.Translation}");
        Assert.True(Rotation.Angle(expected.Rotation, gun.Rotation) < 0.5f);
    }

    [Fact]
    public void What_does_not_fit_is_told()
    {
        Bake(Folder, Tank, width: 12);
        Assert.Equal(new Vector2(0f, 1f), Bake(Folder, Tank, width: 16, height: 2).GetFrameData(0, 1));
        Assert.Equal(2, Errors.Count(text => text.Contains("Animation texture too small for tank", StringComparison.Ordinal)));
    }

    /// <summary>The clips of a model whose turret turns, drawn into a picture of this size.</summary>
    internal static AnimationDataSet Bake(string folder, string model, int width = 64, int height = 16)
    {
        var writer = new BundleWriter("models");
        writer.Add("assets/tank.glb", ModelText.ToGlb(Encoding.UTF8.GetBytes(model)));
        writer.Write(folder + "/models");
        var bundle = Bundle.Open(folder + "/models")!;
        var template = bundle.Load<GameObject>("assets/tank.glb")!;
        var data = GameObject.Template("tank").Add<AnimationDataSet>();
        (data.m_referenceModel, data.m_animationClips, data.mainWeaponBoneName) = (template, [.. template.Get<Animation>()!.Clips], "Turret");
        (data.m_animationTextureWidth, data.m_animationTextureHeight) = (width, height);
        data.CookAnimationData();
        data.Init();
        return data;
    }
}
