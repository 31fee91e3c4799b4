namespace Trelm.UI;

/// <summary>Fades a drawn figure in, and colours and sorts its pieces together.</summary>
public sealed class NPCCharacterAnimCtrl : Component
{
    const string FadeIn = "_CC", Intensity = "_ColorIntensive", Strength = "_Alphaintensive";

    SpriteMeshInstance[] m_spriteMeshIns = [];
    int[] meshDepth = [];
    bool _mHasSetMatValue, _mHasSetDepth, m_startPlay;
    float m_curStartime;

    /// <summary>Holds what was set last, of all figures.</summary>
    [Exposed] public static PropertyBlock cachedMatProperty { get; } = new();

    [Exposed] public GameObject? CharacterObj;

    /// <summary>How far the figure has come, by the seconds since it began to show.</summary>
    [Exposed] public Curve ShowAnimCurve = new();
    [Exposed] public float AnimPeriodTime = 2f;

    /// <summary>Gives each new figure the three values below.</summary>
    [Exposed] public bool StartSetMatValue;
    [Exposed] public float CCMaterialValue, ColorIntnsiveValue, AlphaIntensive;

    /// <summary>Sorts each new figure by the offset.</summary>
    [Exposed] public bool StartSetDepth;

    /// <summary>From 2 on it is added to each piece's own order; 1 puts them all at 1.</summary>
    [Exposed] public int MeshDepthOffset;

    /// <summary>Takes over another figure; its pieces lie below its child "Mesh".</summary>
    [Exposed]
    public void SetCurShowAnimCharacterObj(GameObject? shown)
    {
        if (!shown.IsAlive()) return;
        CharacterObj = shown;
        if (shown.Transform.Find("Mesh") is { } root)
        {
            m_spriteMeshIns = [.. root.Object.GetAllBelow<SpriteMeshInstance>()];
            meshDepth = Array.ConvertAll(m_spriteMeshIns, static piece => piece.SortingOrder);
        }
        _mHasSetDepth = _mHasSetMatValue = false;
    }

    [Exposed]
    public void StarPlayAnimCharacterMeshRender()
    {
        if (m_spriteMeshIns.Length > 0) (m_startPlay, m_curStartime) = (true, Clock.GameTime);
    }

    /// <summary>Sets a value of the shader on all pieces; below 0 is none.</summary>
    [Exposed]
    public void SetMeshRenderProperValue(float value, string propertyName)
    {
        if (value < 0f || m_spriteMeshIns.Length == 0) return;
        // all pieces take over what the last one has
        foreach (var piece in m_spriteMeshIns)
            if (piece.IsAlive()) piece.GetBlock(cachedMatProperty);
        cachedMatProperty.SetFloat(propertyName, value);
        foreach (var piece in m_spriteMeshIns)
            if (piece.IsAlive()) piece.SetBlock(cachedMatProperty);
        _mHasSetMatValue = true;
    }

    [Exposed]
    public void SetMeshBodyColor(Color color)
    {
        foreach (var piece in m_spriteMeshIns) piece.Color = color;
    }

    [Exposed]
    public void ResetMeshBodyDepth()
    {
        for (var i = 0; i < m_spriteMeshIns.Length; i++) m_spriteMeshIns[i].SortingOrder = meshDepth[i];
    }

    [Exposed]
    public void ResetMeshMatRender()
    {
        SetMeshRenderProperValue(0f, FadeIn);
        SetMeshRenderProperValue(1f, Intensity);
        SetMeshRenderProperValue(1f, Strength);
    }

    protected override void OnStarted() => _mHasSetDepth = _mHasSetMatValue = false;

    protected override void OnFrame()
    {
        if (m_startPlay)
        {
            var elapsed = Clock.GameTime - m_curStartime;
            m_startPlay = elapsed < AnimPeriodTime;
            if (m_startPlay) SetMeshRenderProperValue(ShowAnimCurve.Evaluate(elapsed), FadeIn);
        }
        if (StartSetMatValue && !_mHasSetMatValue)
        {
            SetMeshRenderProperValue(CCMaterialValue, FadeIn);
            SetMeshRenderProperValue(ColorIntnsiveValue, Intensity);
            SetMeshRenderProperValue(AlphaIntensive, Strength);
        }
        if (StartSetDepth && !_mHasSetDepth && MeshDepthOffset != 0)
        {
            for (var i = 0; i < m_spriteMeshIns.Length; i++) m_spriteMeshIns[i].SortingOrder = MeshDepthOffset >= 2 ? MeshDepthOffset + meshDepth[i] : MeshDepthOffset;
            _mHasSetDepth = true;
        }
    }
}
