namespace Trelm.Battle;

/// <summary>Animates shader properties of the renderer on the same object. They are also set while the effect is stopped.</summary>
public sealed class FX_CustomPropertiesTransfer : FX_Component
{
    public enum ControlMode { Constant, Curve }

    static readonly PropertyBlock k_MaterialPropertyBlock = new();

    public List<CustomProp_Color> m_CustomPropColorList = [];
    public List<CustomProp_Float> m_CustomPropFloatList = [];
    public List<CustomProp_Vector4> m_CustomPropVector4List = [];
    public CustomProp_UV m_CustomPropUV = new();

    /// <summary>Shows changing pictures from one texture. When active, it replaces the movement by <see cref="m_CustomPropUV"/>.</summary>
    public CustomProp_TextureSheet m_CustomPropTextureSheet = new();

    Renderer? m_Renderer;

    public override void RecordInit() => m_Renderer = Get<Renderer>();

    public override void Init()
    {
        base.Init();
        foreach (var color in m_CustomPropColorList) color.Init();
        foreach (var number in m_CustomPropFloatList) number.Init();
        foreach (var vector in m_CustomPropVector4List) vector.Init();
        m_CustomPropUV.Init();
        m_CustomPropTextureSheet.Init();
    }

    protected override void OnFrame()
    {
        if (m_Renderer == null) return;
        var block = k_MaterialPropertyBlock;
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
