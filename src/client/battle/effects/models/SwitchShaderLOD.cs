namespace Trelm.Battle;

/// <summary>
/// Makes a model less shiny the farther it is from the camera. This is a tool to find suitable distances, so it writes each value to the
/// log.
/// </summary>
public sealed class SwitchShaderLOD : Component
{
    static readonly int shine = ShaderProperty.Id("_NormalSpeLerp");

    public GameObject? targetTank, mainCamera;
    public float startDistance = 100f, endDistance = 150f, needMin, needMax = 1f;

    readonly PropertyBlock propertyBlock = new();

    /// <summary>
    /// Converts a number from its original range to the wanted one. The result is measured from the start of the wanted range.
    /// </summary>
    public static float fitFun(float inputNum, float originalMin, float originalMax, float needMin, float needMax) =>
        (needMax - needMin) * (Math.Clamp(inputNum, originalMin, originalMax) - originalMin) / (originalMax - originalMin);

    protected override void OnFrame()
    {
        if (!targetTank.IsAlive() || !mainCamera.IsAlive() || targetTank.Get<Renderer>() is not { } renderer) return;
        var distance = Vector3.Distance(targetTank.Transform.Position, mainCamera.Transform.Position);
        Log.Info($"{distance}");
        var value = fitFun(distance, startDistance, endDistance, needMin, needMax);
        Log.Info($"{value}");
        renderer.GetBlock(propertyBlock);
        propertyBlock.SetFloat(shine, value);
        renderer.SetBlock(propertyBlock);
    }
}
