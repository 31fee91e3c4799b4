using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>Measures a frame with 500 meshes whose colour, intensity and texture are animated. Limits: 0.5 ms and no garbage.</summary>
public class MeshEffects
{
    const int Count = 500;

    /// <summary>Makes the meshes and the effects that animate them.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        MainThread.Claim();
        Log.Output = null;
        for (var i = 0; i < Count; i++)
        {
            var effect = new GameObject("effect");
            effect.Add<MeshRenderer>();
            // The ids are indices in FX_Const.SerializedIDToPropID: 1 is the tint, and 5 is the intensity.
            effect.Add<FX_CustomPropertiesTransfer>(transfer =>
            {
                transfer.m_CustomPropColorList =
                [
                    new()
                    {
                        Id = 1,
                        Duration = new(2f),
                        Loop = true,
                        Mode = FX_CustomPropertiesTransfer.ControlMode.Curve,
                        Gradient = new() { Alphas = [new(1f, 0f), new(0f, 1f)] },
                    },
                ];
                transfer.m_CustomPropFloatList = [new() { Id = 5, Duration = 2f, Mode = FX_CustomPropertiesTransfer.ControlMode.Curve }];
                transfer.m_CustomPropUV = new() { Active = true, Speed = new(1f, 0f) };
            });
        }
        GameLoop.Step(0.01f);
    }

    [GlobalCleanup]
    public void CleanUp()
    {
        Scenes.Clear();
        App.EndRun();
    }

    [Benchmark]
    public void Property_effects() => GameLoop.Step(0.01f);
}
