using System.Text;
using Trelm.Battle;
using Trelm.Sample.Build;

namespace Trelm.Tests.Battle;

/// <summary>How the clips of a model are stored in a texture, from which figures are animated.</summary>
public sealed class BakedClipTests : RunTest
{
    /// <summary>A model with the bones Hull, Turret and Gun.</summary>
    /// <remarks>
    /// The texture also contains a bone 0, which never moves. Each of these four bones takes 4 pixels, so a pose takes 16 pixels.
    /// </remarks>
    const string Tank = """
        {
          "parts": {
            "Hull": {
              "position": [0, 1, 0],
              "parts": {
                "Deck": { "shape": "box" },
                "Turret": {
                  "position": [0, 1, -0.5],
                  "rotation": [-90, 0, 0],
                  "parts": {
                    "Lid": { "shape": "box", "parts": { "Gun": { "position": [0, 0, 2], "parts": { "Tube": { "shape": "tube" } } } } }
                  }
                }
              }
            }
          },
          "clips": {
            "Aim": {
              "Hull": { "position": [[0, 0, 1, 0], [0.1, 3, 1, 0]] },
              "Turret": { "rotation": [[0, -90, 0, 0], [0.1, -90, 0, 90]] }
            },
            "Jolt": { "Hull": { "position": [[0, 0, 2, 0], [0.01, 0, 2, 0]] } }
          }
        }
        """;

    // The two channels are the bytes of a number from 0 to 65535, which stands for a value from -1 to 1.
    [Theory]
    [InlineData(1f, 255, 255, 1f)]
    [InlineData(-1f, 0, 0, -1f)]
    [InlineData(0f, 127, 255, -1f / 65535f)]    // 0 cannot be stored exactly.
    public void Number_is_stored_in_two_colour_channels(float value, int expectedHigh, int expectedLow, float expectedValue)
    {
        AnimationDataSet.EncodeQFloat(value, out var high, out var low);
        Assert.Equal((expectedHigh, expectedLow), ((int)MathF.Round(high * 255f), (int)MathF.Round(low * 255f)));
        AnimationDataSet.DecodeQFloat(high, low, out var decodedValue);
        Assert.Equal(expectedValue, decodedValue, 1e-6f);
    }

    [Fact]
    public void Baked_bones_have_the_same_places_as_in_the_clip()
    {
        // Each part of the model that has no "shape" is a bone: it is not drawn itself, but moves the parts below it. Bone 0 never moves.
        const int HullBone = 1, TurretBone = 2, GunBone = 3;
        var data = Bake(Folder, Tank, width: 32);
        Assert.Equal(["EmptyBoneIdentity", "Hull", "Turret", "Gun"], data.GetBoneNames());
        // 1 marks the bones that turn with the turret: the turret itself, and the gun.
        Assert.Equal([-1f, -1f, 1f, 1f], data.m_isOffSpringOfMainWeapon);
        Assert.Equal(TurretBone, data.turretBoneIdx);
        // The lid is no bone, but it also has a parent: the nearest bone above it.
        Assert.Equal((TurretBone, HullBone), (data.GetParentBoneIdx("Lid"), data.GetParentBoneIdx("Turret")));

        // The first clip takes 0.1 seconds, which are 3 frames. The second clip is shorter than a frame, but still has one.
        Assert.Equal((3, 1), (data.GetFrameCount(0), data.GetFrameCount(1)));
        // A pose is 16 pixels wide, so two poses fill a row of the texture. The second clip continues in the same row in which the first
        // one ends.
        Vector2[] posesOfFirstClip = [data.GetFrameData(0, 0), data.GetFrameData(0, 1), data.GetFrameData(0, 2)];
        Assert.Equal([new Vector2(0f, 0f), new Vector2(16f, 0f), new Vector2(0f, 1f)], posesOfFirstClip);
        Assert.Equal(new Vector2(16f, 1f), data.GetFrameData(1, 0));

        // Read the place of the gun in the middle of the first clip. This clip lasts for three frames, from the beginning of frame 0 to the
        // end of frame 2. So its middle is at 1.5, halfway between the frames 1 and 2.
        data.GetBoneTransform(GunBone, clip0: 0, frame0: 1, clip1: 0, frame1: 2, factor: 0.5f, out var position, out var rotation);
        // The texture stores how the vertices of the mesh move, compared to the model at rest. Multiply this movement by the place of the
        // bone at rest to get its place in the clip. GetInvBindPose() returns the place at rest, because a bind pose is the inverse of it.
        var gun = Matrix.Place(position, rotation, Vector3.One) * data.GetInvBindPose(GunBone);

        // Compute the same place from the numbers in the text of the model. There, the turret is rotated by -90 degrees around x, and the
        // clip turns it by 90 degrees around z. In the middle of the clip, half of this turn is done, and the hull has moved by half of 3.
        var hull = Matrix.Place(new(3f / 2f, 1f, 0f), Quaternion.Identity, Vector3.One);
        var turret = hull * Matrix.Place(new(0f, 1f, -0.5f), Rotation.Euler(-90f, 0f, 90f / 2f), Vector3.One);
        var expectedGunPosition = turret.Point(new(0f, 0f, 2f));
        Assert.True(Vector3.Distance(expectedGunPosition, gun.Translation) < 0.03f, $"The gun is at {gun.Translation}.");
        Assert.True(Rotation.Angle(turret.Rotation, gun.Rotation) < 0.5f);
    }

    [Fact]
    public void Animation_texture_that_is_too_small_is_logged()
    {
        // A pose is 16 pixels wide, so it does not fit into the first texture. The second one has two rows with room for one pose each,
        // but there are four poses. The second pose is in the second row.
        Bake(Folder, Tank, width: 12);
        Assert.Equal(new Vector2(0f, 1f), Bake(Folder, Tank, width: 16, height: 2).GetFrameData(0, 1));
        Assert.Equal(2, Errors.Count(text => text.Contains("Animation texture too small for tank", StringComparison.Ordinal)));
    }

    /// <summary>Bakes the clips of a model into a texture of the given size. The turret's bone must be named "Turret".</summary>
    /// <param name="folder">Folder for temporary files.</param>
    /// <param name="model">Description of the model, in the format of the sample's models.</param>
    internal static AnimationDataSet Bake(string folder, string model, int width = 64, int height = 16)
    {
        var writer = new BundleWriter("models");
        writer.Add("assets/tank.glb", ModelText.ToGlb(Encoding.UTF8.GetBytes(model)));
        writer.Write(folder + "/models");
        var bundle = Bundle.Open(folder + "/models")!;
        var template = bundle.Load<GameObject>("assets/tank.glb")!;
        var data = GameObject.Template("tank").Add<AnimationDataSet>();
        data.m_referenceModel = template;
        data.m_animationClips = [.. template.Get<Animation>()!.Clips];
        data.mainWeaponBoneName = "Turret";
        data.m_animationTextureWidth = width;
        data.m_animationTextureHeight = height;
        data.CookAnimationData();
        data.Init();
        return data;
    }
}
