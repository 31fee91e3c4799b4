namespace Trelm.UI;

/// <summary>
/// Shows text with markup for styles, pictures, links and buttons. Lines are as wide as the widget of the object, and each piece of the
/// text is a label or image of its own.
/// </summary>
[Exposed]
public partial class RichText : Component
{
    /// <summary>Gap between two lines in UI units, unless the markup sets another one.</summary>
    const float DefaultSpace = 8f;

    /// <summary>Font size of texts without a style of their own.</summary>
    [NotExposed] public int m_defaultFontSize = 36;

    /// <summary>Colour of texts without a style of their own, as RRGGBBAA.</summary>
    [NotExposed] public string m_defaultFontColor = "FFFFFFFF";

    /// <summary>The text with its markup.</summary>
    [NotExposed] public string m_richSyntax = "";

    /// <summary>
    /// The parent of the created pieces, or null for this object itself. Each layout also destroys all other children of the parent.
    /// </summary>
    [NotExposed] public Transform? m_pivotTransform;

    [NotExposed] public RichTextPivot m_pivot;

    /// <summary>The widget whose width is the width of the lines. Null until this object has been active.</summary>
    [NonSerialized] public Widget? m_widget;

    /// <summary>The elements that the markup describes: texts, pictures, buttons and line breaks.</summary>
    readonly List<RichElement> m_richElements = [];

    /// <summary>Depth of this object's widget. The pieces lie one step in front of it.</summary>
    int m_oriDepth = 1;

    /// <summary>Width of the widget for which the lines were last laid out.</summary>
    int lastWidgetWidth;

    /// <summary>True while the pieces match the current elements, line width and line gap.</summary>
    bool isUpToDate;

    /// <summary>Shows another text. The object becomes active if it was inactive.</summary>
    public void SetText(string? text, int defaultFontSize, string? defaultFontColor)
    {
        text ??= "";
        defaultFontColor ??= "";
        var isSameText = text == m_richSyntax && defaultFontSize == m_defaultFontSize && defaultFontColor == m_defaultFontColor;
        if (isSameText && isUpToDate && hasAllPieces)
        {
            // The text is laid out already, so only make sure that it is visible.
            Object.SetActive(true);
            return;
        }
        m_richSyntax = text;
        m_defaultFontSize = defaultFontSize;
        m_defaultFontColor = defaultFontColor;
        // Deactivate the text during the layout. Its components are enabled again when all pieces are in their place.
        Object.SetActive(false);
        // A text that was never active has no widget yet. It is laid out when it becomes active for the first time.
        try { if (m_widget is not null) Generate(defaultFontSize, defaultFontColor); }
        finally { Object.SetActive(true); }
    }

    /// <summary>Selects the point of the text that lies at the position of this object.</summary>
    public void SetPivot(RichTextPivot pivot)
    {
        if (m_pivot == pivot) return;
        m_pivot = pivot;
        if (m_widget is not null) HandlePivot();
    }

    /// <summary>Does the same as <see cref="SetPivot"/>.</summary>
    public void SetAlignment(RichTextPivot pivot) => SetPivot(pivot);
    public RichTextPivot GetPivot() => m_pivot;

    /// <summary>Appends an element. It is shown after the next layout.</summary>
    public virtual void AddRichElement(RichElement? element)
    {
        if (element is null) return;
        m_richElements.Add(element);
        isUpToDate = false;
    }

    public virtual void RemoveRichElement(RichElement? element)
    {
        if (element is not null && m_richElements.Remove(element)) isUpToDate = false;
    }

    public virtual void ClearRichElements()
    {
        m_richElements.Clear();
        isUpToDate = false;
    }

    public virtual int GetRichElementCount() => m_richElements.Count;
    public virtual RichElement? GetRichElement(int index) => (uint)index < (uint)m_richElements.Count ? m_richElements[index] : null;

    /// <summary>Returns the text without its pictures and buttons.</summary>
    public string getStrContent() => string.Concat(m_richElements.OfType<RichElementText>().Select(element => element.GetText()));

    /// <summary>Reads the markup and shows its elements.</summary>
    [NotExposed]
    public void Generate(int defaultFontSize, string defaultFontColor)
    {
        RichTextUtil.SetRichText(this, m_richSyntax, defaultFontSize, defaultFontColor);
        AdjustDepth();
        isUpToDate = m_richElements.Count > 0;
    }

    /// <summary>Sets up the text when its object becomes active for the first time, and shows its markup.</summary>
    protected override void OnCreated()
    {
        if (m_pivotTransform == null) m_pivotTransform = Transform;
        // The first rich text sets up the RichTextManager, unless other code has done so. For all later ones, this call does nothing.
        RichTextManager.Init(RichTextManager.Mode.Kivu, customInit: null, gameObjectManager: null, richSyntaxParser: null);
        m_widget = Object.GetOrAdd<Widget>();
        // The pieces of the text are placed in front of this depth.
        m_oriDepth = m_widget.depth;
        lastWidgetWidth = m_widget.width;
        m_textWidth = lastWidgetWidth;
        m_verticalSpace = DefaultSpace;
        Generate(m_defaultFontSize, m_defaultFontColor);
    }

    protected override void OnEnabled()
    {
        m_widget!.onChange += OnDimensionChange;
        if (m_widget.width != lastWidgetWidth) OnDimensionChange();
    }

    protected override void OnDisabled()
    {
        if (m_widget.IsAlive()) m_widget.onChange -= OnDimensionChange;
    }

    /// <summary>Waits until the widget has finished changing its size, then lays out the text again.</summary>
    void OnDimensionChange() => After(0f, OnDimensionChangeInternal);

    /// <summary>Lays out the text again if the width of the widget has changed.</summary>
    void OnDimensionChangeInternal()
    {
        if (!m_widget.IsAlive() || m_widget.width == lastWidgetWidth) return;
        lastWidgetWidth = m_widget.width;
        m_textWidth = lastWidgetWidth;
        Format();
        AdjustDepth();
    }

    /// <summary>Places all pieces in front of this object's widget.</summary>
    void AdjustDepth()
    {
        if (m_widget.IsAlive()) KivuRichTextUtil.AdjustDepth(Object, m_oriDepth + 1);
    }
}
