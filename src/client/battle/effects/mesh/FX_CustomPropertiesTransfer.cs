namespace Trelm.Battle;

/// <summary>
/// Animates the shader properties of the renderer on the same object: colours, numbers, vectors and the section of the texture that is
/// shown.
/// </summary>
public sealed class FX_CustomPropertiesTransfer : FX_Component
{
    /// <summary>Selects whether a value stays the same or follows a curve.</summary>
    public enum ControlMode { Constant, Curve }

    static readonly PropertyBlock k_MaterialPropertyBlock = new();

    public List<CustomProp_Color> m_CustomPropColorList = [];
    public List<CustomProp_Float> m_CustomPropFloatList = [];
    public List<CustomProp_Vector4> m_CustomPropVector4List = [];

    /// <summary>Moves the texture over the mesh.</summary>
    public CustomProp_UV m_CustomPropUV = new();

    /// <summary>Shows one picture after another from a texture. When this is active, <see cref="m_CustomPropUV"/> has no effect.</summary>
    public CustomProp_TextureSheet m_CustomPropTextureSheet = new();

    Renderer? m_Renderer;

    public override void RecordInit() => m_Renderer = Get<Renderer>();

    /// <summary>Returns all animated properties to their start.</summary>
    public override void Init()
    {
        base.Init();
        foreach (var color in m_CustomPropColorList) color.Init();
        foreach (var number in m_CustomPropFloatList) number.Init();
        foreach (var vector in m_CustomPropVector4List) vector.Init();
        m_CustomPropUV.Init();
        m_CustomPropTextureSheet.Init();
    }

    /// <summary>Sets the current values of all properties.</summary>
    protected override void OnFrame()
    {
        if (m_Renderer == null) return;
        var block = k_MaterialPropertyBlock;
        // This is 0 while the effect is paused or stopped, so the values do not change then.
        var delta = deltaTime;
        block.Clear();
        foreach (var color in m_CustomPropColorList) color.Update(block, delta);
        foreach (var number in m_CustomPropFloatList) number.Update(block, delta);
        foreach (var vector in m_CustomPropVector4List) vector.Update(block, delta);
        if (m_CustomPropUV.Active) m_CustomPropUV.Update(block, delta);
        if (m_CustomPropTextureSheet.Active) m_CustomPropTextureSheet.Update(block, delta);
        m_Renderer.SetBlock(block);
    }
}
