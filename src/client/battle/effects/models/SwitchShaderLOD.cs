namespace Trelm.Battle;

/// <summary>
/// Changes how shiny a model is by its distance from the camera. Developers use this tool to find suitable distances, so it writes the
/// distance and the result to the log.
/// </summary>
public sealed class SwitchShaderLOD : Component
{
    static readonly int shine = ShaderProperty.Id("_NormalSpeLerp");

    public GameObject? targetTank, mainCamera;
    public float startDistance = 100f, endDistance = 150f, needMin, needMax = 1f;

    readonly PropertyBlock propertyBlock = new();

    /// <summary>
    /// Converts a number from one range to another one, but counts the result from the start of the new range. So it lies between 0 and
    /// <paramref name="needMax"/> - <paramref name="needMin"/>.
    /// </summary>
    public static float fitFun(float inputNum, float originalMin, float originalMax, float needMin, float needMax) =>
        (needMax - needMin) * (Math.Clamp(inputNum, originalMin, originalMax) - originalMin) / (originalMax - originalMin);

    /// <summary>
    /// Makes the model less or more shiny by its distance from the camera, and logs the distance and the result, so that a developer can
    /// adjust the fields above.
    /// </summary>
    protected override void OnFrame()
    {
        if (!targetTank.IsAlive() || !mainCamera.IsAlive() || targetTank.Get<Renderer>() is not { } renderer) return;
        var distance = Vector3.Distance(targetTank.Transform.Position, mainCamera.Transform.Position);
        Log.Info($"{distance}");
        // The shine changes between startDistance and endDistance, and stays the same outside of this range.
        var value = fitFun(distance, startDistance, endDistance, needMin, needMax);
        Log.Info($"{value}");
        renderer.GetBlock(propertyBlock);
        propertyBlock.SetFloat(shine, value);
        renderer.SetBlock(propertyBlock);
    }
}
