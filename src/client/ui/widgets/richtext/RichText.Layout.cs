using System.Text;

namespace Trelm.UI;

public partial class RichText
{
    readonly List<RichPiece> pieces = [];
    readonly List<float> lineCenters = [];
    readonly List<string> words = [];

    /// <summary>The text of all pieces together, with a line break after each paragraph.</summary>
    readonly StringBuilder said = new();

    /// <summary>Position of the top left corner of the next piece.</summary>
    Vector2 m_renderPos;

    /// <summary>True when the last layout could create every piece.</summary>
    bool isComplete;

    float m_textWidth, m_verticalSpace, m_textDrawWidth, m_textDrawHeight, m_lineRemainWidth, m_curlineWidth, m_lineMaxHeight;

    /// <summary>Width of a line. A new width takes effect at the next layout.</summary>
    public virtual float GetTextWidth() => m_textWidth;

    public virtual void SetTextWidth(float width)
    {
        isShown &= m_textWidth == width;
        m_textWidth = width;
    }

    /// <summary>Gap between two lines. A new gap takes effect at the next layout.</summary>
    public virtual float GetVerticalSpace() => m_verticalSpace;

    public virtual void SetVerticalSpace(float space)
    {
        isShown &= m_verticalSpace == space;
        m_verticalSpace = space;
    }

    public virtual float GetTextDrawWidth() => m_textDrawWidth;
    public virtual float GetTextDrawHeight() => m_textDrawHeight;

    /// <summary>Returns the objects that show an element, or null when there are none.</summary>
    public virtual List<GameObject>? GetRichElementRenderers(RichElement? element)
    {
        List<GameObject>? found = null;
        foreach (var piece in pieces)
            if (piece.Element == element) (found ??= []).Add(piece.Object);
        return found;
    }

    /// <summary>
    /// Creates and places the pieces of all elements. If a picture, button or custom object cannot be created, the whole text stays empty.
    /// </summary>
    public virtual void Format()
    {
        // A text that was never active has no widget yet. It is laid out when it becomes active for the first time.
        if (m_widget is null) return;
        ResetFormat();
        isComplete = true;
        var isDone = false;
        try { isDone = m_richElements.TrueForAll(Handle); }
        finally
        {
            isComplete &= isDone;
            if (!isDone) ResetFormat();
        }
        if (!isDone) return;
        HandlePivot();
        ReadingOrder.Apply(pieces, said.ToString(), m_textDrawWidth);
        foreach (var piece in pieces) piece.Object.Transform.LocalPosition = new(piece.Left + piece.Size.X * 0.5f, lineCenters[piece.Line], 0f);
    }

    [NotExposed]
    public virtual void ResetFormat()
    {
        DestroyChildren();
        m_textDrawWidth = m_textDrawHeight = m_curlineWidth = m_lineMaxHeight = 0f;
        m_lineRemainWidth = m_textWidth;
        m_renderPos = default;
        said.Clear();
    }

    void DestroyChildren()
    {
        foreach (var piece in pieces) RichTextManager.GetOrCreateProxy(piece.Element).Destroy(piece.Element, piece.Object);
        pieces.Clear();
        lineCenters.Clear();
        if (!m_pivotTransform.IsAlive()) return;
        for (var i = m_pivotTransform.ChildCount - 1; i >= 0; i--) DestroyNow(m_pivotTransform.Child(i).Object);
    }

    bool Handle(RichElement element)
    {
        var proxy = RichTextManager.GetOrCreateProxy(element);
        switch (element.GetElementType())
        {
            case RichElementType.Text: return HandleText((RichElementText)element, proxy);
            case RichElementType.Newline:
                HandleBreak();
                return true;
            case RichElementType.Image: return ((RichElementImage)element).GetImage().Length == 0 || HandleObject(element, proxy, "image");
            case RichElementType.Button: return HandleObject(element, proxy, "image");
            case RichElementType.Custom: return ((RichElementCustom)element).GetGameObject() == null || HandleObject(element, proxy, "custom");
            default: return true;
        }
    }

    /// <summary>Starts a new line at a line break of the text.</summary>
    void HandleBreak()
    {
        HandleNewline();
        said.Append('\n');
    }

    void HandleNewline()
    {
        m_renderPos = new(0f, m_renderPos.Y - m_lineMaxHeight - m_verticalSpace);
        m_curlineWidth = m_lineMaxHeight = 0f;
        m_lineRemainWidth = m_textWidth;
        m_textDrawHeight += m_verticalSpace;
        lineCenters.Add(0f);
    }

    /// <summary>
    /// Places a picture, a button or another object. An object that is too wide for the rest of the line moves to the next one.
    /// </summary>
    bool HandleObject(RichElement element, RichElementProxy proxy, string kind)
    {
        if (m_lineRemainWidth <= 0f) HandleNewline();
        if (Create(element, proxy.Create(element)) is not { } made) return false;
        var size = proxy.GetSize(made);
        if (size.X > m_textWidth) Log.Warning($"[RichText]Incorrect to handle rich text here, seems width is too small or {kind} size is too large ...");
        else if (size.X > m_lineRemainWidth) HandleNewline();
        Place(element, made, size, ReadingOrder.Thing);
        return true;
    }

    /// <summary>Places a text word by word. Words whose label cannot be created are left out.</summary>
    bool HandleText(RichElementText element, RichElementProxy serving)
    {
        if (serving is not RichElementTextProxy proxy) return false;
        words.Clear();
        RichTextUtil.Split(element.GetText(), words);
        foreach (var word in words) HandleWord(word, element, proxy);
        return true;
    }

    bool HandleWord(string word, RichElementText element, RichElementTextProxy proxy)
    {
        if (m_lineRemainWidth <= 0f) HandleNewline();
        for (var start = 0; ;)
        {
            var end = word.IndexOf('\n', start);
            if (!HandleLine(end < 0 ? word[start..] : word[start..end], element, proxy)) return false;
            if (end < 0) return true;
            HandleBreak();
            start = end + 1;
        }
    }

    /// <summary>Places a text without line breaks. The part that does not fit into the current line continues in the next lines.</summary>
    bool HandleLine(string text, RichElementText element, RichElementTextProxy proxy)
    {
        while (true)
        {
            if (Create(element, proxy.Create(text, element.GetStyle(), element, element.GetClickHandler())) is not { } made) return false;
            var size = proxy.GetSize(made);
            var isFresh = m_lineRemainWidth >= m_textWidth;
            if (size.X >= m_lineRemainWidth && text.Length > 0 && RichTextUtil.IsWord(text[0]) && (size.X < m_textWidth || !isFresh)) HandleNewline();
            var count = size.X < m_lineRemainWidth ? text.Length : Cut(text, made, ref size);
            Place(element, made, size, text[..count]);
            if (count == text.Length) return true;
            HandleNewline();
            text = text[count..];
        }

        // Returns how many letters fit into the line: estimated from the width first, then corrected one letter at a time.
        int Cut(string text, GameObject made, ref Vector2 size)
        {
            var count = (int)(m_lineRemainWidth / size.X * text.Length);
            if (count <= 0 && text.Length > 0)
            {
                HandleNewline();
                count = (int)(MathF.Min(m_lineRemainWidth / size.X, 1f) * text.Length);
                if (count <= 0)
                {
                    Log.Warning("[RichText]Incorrect to handle rich text here, seems width is too small ...");
                    count = 1;
                }
            }
            size = Measure(count);
            if (size.X > m_lineRemainWidth)
                while (count > 1 && size.X > m_lineRemainWidth) size = Measure(--count);
            else
                while (count + 1 < text.Length && Measure(count + 1) is var wider && wider.X <= m_lineRemainWidth) (count, size) = (count + 1, wider);
            count = LineBreaks.CutBefore(text, count);
            size = Measure(count);
            return count;

            Vector2 Measure(int letters)
            {
                proxy.SetText(made, element, text[..letters]);
                return proxy.GetSize(made);
            }
        }
    }

    GameObject? Create(RichElement element, GameObject? made)
    {
        if (made == null)
        {
            isComplete = false;
            Log.Error("[RichText]Unable to create rich element : " + element);
        }
        else made.Transform.SetParent(m_pivotTransform, keepWorld: false);
        return made;
    }

    void Place(RichElement element, GameObject made, Vector2 size, string text)
    {
        if (lineCenters.Count == 0) lineCenters.Add(0f);
        var higher = MathF.Max(size.Y - m_lineMaxHeight, 0f);
        m_lineMaxHeight += higher;
        m_textDrawHeight += higher;
        m_curlineWidth += size.X;
        m_textDrawWidth = MathF.Max(m_textDrawWidth, m_curlineWidth);
        m_lineRemainWidth -= size.X;
        lineCenters[^1] = m_renderPos.Y - m_lineMaxHeight * 0.5f;
        var start = said.Length;
        said.Append(text.Length > 0 ? text : " ");
        pieces.Add(new(element, made, lineCenters.Count - 1, size, start..said.Length) { Left = m_renderPos.X });
        m_renderPos.X += size.X;
    }

    void HandlePivot()
    {
        var (column, row) = ((int)m_pivot % 3, (int)m_pivot / 3);
        if (m_pivot is < RichTextPivot.TopLeft or > RichTextPivot.BottomRight) return;
        m_widget!.pivot = (PivotPoint)m_pivot;
        m_pivotTransform!.LocalPosition = new(m_textDrawWidth * column * -0.5f, m_textDrawHeight * row * 0.5f, 0f);
    }
}
