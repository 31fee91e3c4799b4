namespace Trelm.Map;

/// <summary>Gives materials a bend of their own, whatever that of the world is. It names each of them in the log, frame by frame.</summary>
public sealed class GlobalMapCamera : Component
{
    public float CameraCurveX, CmaeraCurveY;
    public Material?[] curvematList = [];

    protected override void OnFrame()
    {
        foreach (var material in curvematList)
        {
            if (!material.IsAlive()) continue;
            Log.Info($"MaterialList: {material.Name}");
            material.SetVector(MapShader.CurvedParam, new(CameraCurveX, CmaeraCurveY, 0f, 0f));
        }
    }
}
