namespace Trelm.Battle;

/// <summary>Changes how an object and all objects below it look.</summary>
public static class RenderUtil
{
    /// <summary>Darkens an object. Its renderers get copies of their materials, so that other objects do not change.</summary>
    public static void SetDamageEffect(GameObject damaged)
    {
        foreach (var renderer in damaged.GetAllBelow<Renderer>())
            foreach (var material in renderer.Materials) material?.SetFloat("_DamageDarkenLevel", 0.6f);
    }
}
