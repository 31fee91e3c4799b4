namespace Trelm.Battle;

/// <summary>Changes how whole objects look.</summary>
public static class RenderUtil
{
    /// <summary>Darkens all of an object; its renderers get materials of their own.</summary>
    public static void SetDamageEffect(GameObject damaged)
    {
        foreach (var renderer in damaged.GetAllBelow<Renderer>())
            foreach (var material in renderer.Materials) material?.SetFloat("_DamageDarkenLevel", 0.6f);
    }
}
