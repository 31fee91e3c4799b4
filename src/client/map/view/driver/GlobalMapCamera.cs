namespace Trelm.Map;

/// <summary>Sets the curvature of a list of materials in every frame, whatever the curvature of the world is.</summary>
public sealed class GlobalMapCamera : Component
{
    public float CameraCurveX, CmaeraCurveY;
    public Material?[] curvematList = [];

    /// <summary>Passes the curvature to all materials in the list.</summary>
    protected override void OnFrame()
    {
        foreach (var material in curvematList)
        {
            if (!material.IsAlive()) continue;
            // This debug output is intended: one line for each material in each frame.
            Log.Info($"MaterialList: {material.Name}");
            material.SetVector(MapShader.CurvedParam, new(CameraCurveX, CmaeraCurveY, 0f, 0f));
        }
    }
}
