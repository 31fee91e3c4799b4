namespace Trelm.UI;

/// <summary>Fades in a 2D character, and sets the colour and the sorting order of all its sprite meshes together.</summary>
public sealed class NPCCharacterAnimCtrl : Component
{
    /// <summary>Names of the shader properties for the fade, the strength of the colour and the opacity.</summary>
    const string FadeInProperty = "_CC", ColorProperty = "_ColorIntensive", AlphaProperty = "_Alphaintensive";

    /// <summary>The sprite meshes of which the character consists.</summary>
    SpriteMeshInstance[] m_spriteMeshIns = [];

    /// <summary>The original sorting order of each sprite mesh.</summary>
    int[] meshDepth = [];

    /// <summary>True when a shader value has been set for this character.</summary>
    bool _mHasSetMatValue;

    /// <summary>True when the sorting order has been set for this character.</summary>
    bool _mHasSetDepth;

    /// <summary>True while the character fades in.</summary>
    bool m_startPlay;

    /// <summary>Game time at which the fade began.</summary>
    float m_curStartime;

    /// <summary>The shader values that were set last. All characters share this block.</summary>
    [Exposed] public static PropertyBlock cachedMatProperty { get; } = new();

    /// <summary>The object of the character.</summary>
    [Exposed] public GameObject? CharacterObj;

    /// <summary>Value of the shader's fade-in, over the seconds since the fade began. 1 hides the character, 0 shows it normally.</summary>
    [Exposed] public Curve ShowAnimCurve = new();

    /// <summary>Duration of the fade in seconds.</summary>
    [Exposed] public float AnimPeriodTime = 2f;

    /// <summary>True to set the three shader values below on each new character.</summary>
    [Exposed] public bool StartSetMatValue;

    /// <summary>Value of the shader's fade-in for a new character. 1 hides the character, 0 shows it normally.</summary>
    [Exposed] public float CCMaterialValue;

    /// <summary>Strength of the colour for a new character.</summary>
    [Exposed] public float ColorIntnsiveValue;

    /// <summary>Opacity of a new character.</summary>
    [Exposed] public float AlphaIntensive;

    /// <summary>True to apply <see cref="MeshDepthOffset"/> to each new character.</summary>
    [Exposed] public bool StartSetDepth;

    /// <summary>
    /// Changes the sorting order of the sprite meshes. A value of 2 or more is added to the order of each mesh. With 1 or a negative value,
    /// all meshes get this value as their order. 0 changes nothing.
    /// </summary>
    [Exposed] public int MeshDepthOffset;

    /// <summary>Switches to another character. Its sprite meshes are below its child "Mesh".</summary>
    [Exposed]
    public void SetCurShowAnimCharacterObj(GameObject? shown)
    {
        if (!shown.IsAlive()) return;
        CharacterObj = shown;
        if (shown.Transform.Find("Mesh") is { } meshRoot)
        {
            m_spriteMeshIns = [.. meshRoot.Object.GetAllBelow<SpriteMeshInstance>()];
            meshDepth = Array.ConvertAll(m_spriteMeshIns, static mesh => mesh.SortingOrder);
        }
        _mHasSetDepth = false;
        _mHasSetMatValue = false;
    }

    /// <summary>Starts to fade the character in.</summary>
    [Exposed]
    public void StarPlayAnimCharacterMeshRender()
    {
        if (m_spriteMeshIns.Length == 0) return;
        m_startPlay = true;
        m_curStartime = Clock.GameTime;
    }

    /// <summary>Sets a property of the shader on all sprite meshes. A negative value is ignored.</summary>
    /// <remarks>
    /// All sprite meshes get the same properties: those of the last sprite mesh, with the new value. This removes all differences between
    /// them.
    /// </remarks>
    [Exposed]
    public void SetMeshRenderProperValue(float value, string propertyName)
    {
        if (value < 0f || m_spriteMeshIns.Length == 0) return;
        // SetBlock() replaces all properties of a sprite mesh. So start with the present ones, and change only one of them.
        Array.FindLast(m_spriteMeshIns, static mesh => mesh.IsAlive())?.GetBlock(cachedMatProperty);
        cachedMatProperty.SetFloat(propertyName, value);
        foreach (var mesh in m_spriteMeshIns)
            if (mesh.IsAlive()) mesh.SetBlock(cachedMatProperty);
        _mHasSetMatValue = true;
    }

    [Exposed]
    public void SetMeshBodyColor(Color color)
    {
        foreach (var mesh in m_spriteMeshIns) mesh.Color = color;
    }

    /// <summary>Gives all sprite meshes their original sorting order again.</summary>
    [Exposed]
    public void ResetMeshBodyDepth()
    {
        for (var i = 0; i < m_spriteMeshIns.Length; i++) m_spriteMeshIns[i].SortingOrder = meshDepth[i];
    }

    /// <summary>Resets the shader values, so that the character looks normal.</summary>
    [Exposed]
    public void ResetMeshMatRender()
    {
        SetMeshRenderProperValue(0f, FadeInProperty);
        SetMeshRenderProperValue(1f, ColorProperty);
        SetMeshRenderProperValue(1f, AlphaProperty);
    }

    protected override void OnStarted()
    {
        _mHasSetDepth = false;
        _mHasSetMatValue = false;
    }

    /// <summary>Continues the fade, and applies the selected settings once to each new character.</summary>
    protected override void OnFrame()
    {
        if (m_startPlay)
        {
            var elapsed = Clock.GameTime - m_curStartime;
            m_startPlay = elapsed < AnimPeriodTime;
            if (m_startPlay) SetMeshRenderProperValue(ShowAnimCurve.Evaluate(elapsed), FadeInProperty);
        }
        // Setting a value also sets the flag _mHasSetMatValue, so this happens only once for each character. A fade sets this flag, too, so
        // a character that fades in immediately does not get these values.
        if (StartSetMatValue && !_mHasSetMatValue)
        {
            SetMeshRenderProperValue(CCMaterialValue, FadeInProperty);
            SetMeshRenderProperValue(ColorIntnsiveValue, ColorProperty);
            SetMeshRenderProperValue(AlphaIntensive, AlphaProperty);
        }
        if (StartSetDepth && !_mHasSetDepth) ApplyDepthOffset();
    }

    /// <summary>Changes the sorting order of the sprite meshes as <see cref="MeshDepthOffset"/> defines it.</summary>
    void ApplyDepthOffset()
    {
        if (MeshDepthOffset == 0) return;
        // From 2 on, the value is an offset from the original order. Below 2, the value is itself the new order of all meshes.
        var isOffset = MeshDepthOffset >= 2;
        for (var i = 0; i < m_spriteMeshIns.Length; i++)
            m_spriteMeshIns[i].SortingOrder = isOffset ? meshDepth[i] + MeshDepthOffset : MeshDepthOffset;
        _mHasSetDepth = true;
    }
}
