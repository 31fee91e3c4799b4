using System.Text;

namespace Trelm.UI;

/// <summary>
/// The layout of a rich text. It goes through the elements of the text, creates pieces (labels, images and buttons) for them, and places
/// the pieces side by side. A piece that does not fit into the current line begins a new one.
/// </summary>
public partial class RichText
{
    /// <summary>All pieces of the text, in reading order.</summary>
    readonly List<RichPiece> pieces = [];

    /// <summary>Y position of the centre of each line.</summary>
    readonly List<float> lineCenters = [];

    /// <summary>The words of the text element that is being laid out.</summary>
    readonly List<string> words = [];

    /// <summary>The text of all pieces together, with a line break after each paragraph.</summary>
    readonly StringBuilder fullText = new();

    /// <summary>Position of the top left corner of the next piece.</summary>
    Vector2 m_renderPos;

    /// <summary>True when the last layout could create every piece. If not, setting the same text again repeats the layout.</summary>
    bool hasAllPieces;

    /// <summary>Width at which the lines are broken.</summary>
    float m_textWidth;

    /// <summary>Gap between two lines.</summary>
    float m_verticalSpace;

    /// <summary>Size of the whole text after the layout.</summary>
    float m_textDrawWidth, m_textDrawHeight;

    /// <summary>Free width in the current line.</summary>
    float m_lineRemainWidth;

    /// <summary>Width of the pieces in the current line, and the height of its highest piece.</summary>
    float m_curlineWidth, m_lineMaxHeight;

    /// <summary>Returns the width at which the lines are broken.</summary>
    public virtual float GetTextWidth() => m_textWidth;

    /// <summary>Sets the width at which the lines are broken. A new width takes effect at the next layout.</summary>
    public virtual void SetTextWidth(float width)
    {
        isUpToDate &= m_textWidth == width;
        m_textWidth = width;
    }

    /// <summary>Returns the gap between two lines.</summary>
    public virtual float GetVerticalSpace() => m_verticalSpace;

    /// <summary>Sets the gap between two lines. A new gap takes effect at the next layout.</summary>
    public virtual void SetVerticalSpace(float space)
    {
        isUpToDate &= m_verticalSpace == space;
        m_verticalSpace = space;
    }

    /// <summary>Returns the width of the longest line.</summary>
    public virtual float GetTextDrawWidth() => m_textDrawWidth;

    /// <summary>Returns the height of all lines together.</summary>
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
        // AddToText sets this to false if a piece cannot be created. SetText() then repeats the layout when the same text is set again.
        hasAllPieces = true;
        // A text without one of its words is still shown. Any other missing piece, or an exception, ends the layout.
        var isShown = false;
        try { isShown = m_richElements.TrueForAll(HandleElement); }
        finally
        {
            if (!isShown)
            {
                hasAllPieces = false;
                // Remove the pieces that were created before, so that no half of a text is shown.
                ResetFormat();
            }
        }
        if (!isShown) return;
        HandlePivot();
        ReadingOrder.Apply(pieces, fullText.ToString(), m_textDrawWidth);
        foreach (var piece in pieces)
        {
            var centerX = piece.Left + piece.Size.X * 0.5f;
            piece.Object.Transform.LocalPosition = new(centerX, lineCenters[piece.Line], 0f);
        }
    }

    /// <summary>Removes all pieces and prepares an empty first line.</summary>
    [NotExposed]
    public virtual void ResetFormat()
    {
        DestroyChildren();
        m_textDrawWidth = m_textDrawHeight = m_curlineWidth = m_lineMaxHeight = 0f;
        m_lineRemainWidth = m_textWidth;
        m_renderPos = default;
        fullText.Clear();
    }

    /// <summary>Releases all pieces, and destroys everything else below m_pivotTransform, their parent.</summary>
    void DestroyChildren()
    {
        foreach (var piece in pieces) RichTextManager.GetOrCreateProxy(piece.Element).Destroy(piece.Element, piece.Object);
        pieces.Clear();
        lineCenters.Clear();
        if (!m_pivotTransform.IsAlive()) return;
        for (var i = m_pivotTransform.ChildCount - 1; i >= 0; i--) DestroyNow(m_pivotTransform.Child(i).Object);
    }

    /// <summary>
    /// Creates and places the pieces of an element. Returns false when the element could not be created, which ends the layout. Images
    /// without a name and custom elements without an object are left out.
    /// </summary>
    bool HandleElement(RichElement element)
    {
        var proxy = RichTextManager.GetOrCreateProxy(element);
        switch (element.GetElementType())
        {
            case RichElementType.Text:
                return HandleText((RichElementText)element, proxy);
            case RichElementType.Newline:
                EndParagraph();
                return true;
            case RichElementType.Image:
                var hasImage = ((RichElementImage)element).GetImage().Length > 0;
                return !hasImage || HandleObject(element, proxy, nameInWarning: "image");
            case RichElementType.Button:
                // In the warning, "image" stands for the picture of the button.
                return HandleObject(element, proxy, nameInWarning: "image");
            case RichElementType.Custom:
                var hasObject = ((RichElementCustom)element).GetGameObject() != null;
                return !hasObject || HandleObject(element, proxy, nameInWarning: "custom");
            default:
                return true;
        }
    }

    /// <summary>Ends a paragraph at a line break in the text. The next paragraph starts in a new line.</summary>
    void EndParagraph()
    {
        HandleNewline();
        fullText.Append('\n');
    }

    /// <summary>
    /// Starts a new line below the current one, for example because that line is full. Both belong to the same paragraph, unless
    /// <see cref="EndParagraph"/> has called this method.
    /// </summary>
    void HandleNewline()
    {
        m_renderPos = new(0f, m_renderPos.Y - m_lineMaxHeight - m_verticalSpace);
        m_curlineWidth = m_lineMaxHeight = 0f;
        m_lineRemainWidth = m_textWidth;
        // Add only the gap between the lines. PlaceInLine has added the height of the finished line already.
        m_textDrawHeight += m_verticalSpace;
        // The centre is computed when the line gets its first piece.
        lineCenters.Add(0f);
    }

    /// <summary>
    /// Places a picture, a button or another object. An object that is too wide for the rest of the line moves to the next one. Returns
    /// false if the object could not be created.
    /// </summary>
    /// <param name="nameInWarning">Word for the object in the warning that it is wider than a whole line.</param>
    bool HandleObject(RichElement element, RichElementProxy proxy, string nameInWarning)
    {
        if (m_lineRemainWidth <= 0f) HandleNewline();
        var piece = AddToText(element, proxy.Create(element));
        if (piece is null) return false;
        var size = proxy.GetSize(piece);
        // An object that is wider than a whole line stays in the current one, because a new line would not have enough room either.
        if (size.X > m_textWidth)
            Log.Warning($"[RichText]Incorrect to handle rich text here, seems width is too small or {nameInWarning} size is too large ...");
        else if (size.X > m_lineRemainWidth) HandleNewline();
        // In the text that determines the reading order of the pieces, this character stands for the object.
        PlaceInLine(element, piece, size, ReadingOrder.ObjectCharacter);
        return true;
    }

    /// <summary>
    /// Places a text word by word. Words whose label cannot be created are left out. Returns false if the proxy is not one for texts.
    /// </summary>
    bool HandleText(RichElementText element, RichElementProxy proxy)
    {
        if (proxy is not RichElementTextProxy textProxy) return false;
        words.Clear();
        RichTextUtil.Split(element.GetText(), words);
        foreach (var word in words) HandleWord(word, element, textProxy);
        return true;
    }

    /// <summary>
    /// Places a word, a space, or a run of other characters such as Chinese ones. A line break in it starts a new paragraph.
    /// </summary>
    void HandleWord(string word, RichElementText element, RichElementTextProxy proxy)
    {
        if (m_lineRemainWidth <= 0f) HandleNewline();
        var start = 0;
        while (true)
        {
            var lineBreak = word.IndexOf('\n', start);
            var isLastPart = lineBreak < 0;
            var part = isLastPart ? word[start..] : word[start..lineBreak];
            var hasLabel = HandleWordPart(part, element, proxy);
            // If no label could be created for this part, leave out the rest of the word, too.
            if (!hasLabel || isLastPart) return;
            EndParagraph();
            start = lineBreak + 1;
        }
    }

    /// <summary>
    /// Places a single word, space, or run of other characters, without line breaks. A word that is too wide for the rest of the line moves
    /// to the next line. Text that is still too wide is divided, and continues in further lines. Returns false if a label could not be
    /// created.
    /// </summary>
    bool HandleWordPart(string text, RichElementText element, RichElementTextProxy proxy)
    {
        while (true)
        {
            var piece = AddToText(element, proxy.Create(text, element.GetStyle(), element, element.GetClickHandler()));
            if (piece is null) return false;
            var size = proxy.GetSize(piece);

            // All characters of the text are of the same kind, so the first one tells whether it is a word.
            var isWord = text.Length > 0 && RichTextUtil.IsWord(text[0]);
            var isTooWide = size.X >= m_lineRemainWidth;
            // In an empty line, a word has as much room as in a new one.
            var isLineEmpty = m_lineRemainWidth >= m_textWidth;
            if (isWord && isTooWide && !isLineEmpty) HandleNewline();

            // ShortenToLine keeps at least one character, so the text becomes shorter in each round.
            var fits = size.X < m_lineRemainWidth;
            var count = fits ? text.Length : ShortenToLine(piece, text, element, proxy, ref size);
            PlaceInLine(element, piece, size, text[..count]);
            if (count == text.Length) return true;
            HandleNewline();
            text = text[count..];
        }
    }

    /// <summary>
    /// Shortens the text of a piece to the characters that fit into the line, and returns their number. The number is estimated from the
    /// width first, then corrected one character at a time.
    /// </summary>
    /// <param name="size">Before the call, the size of the whole text. Afterwards, the size of the shortened one.</param>
    int ShortenToLine(GameObject piece, string text, RichElementText element, RichElementTextProxy proxy, ref Vector2 size)
    {
        var count = (int)(m_lineRemainWidth / size.X * text.Length);
        if (count <= 0 && text.Length > 0)
        {
            // No character fits into the rest of the line, so continue in a new one. A line has at least one character, even if it is too
            // wide.
            HandleNewline();
            // The new line may have more room than the whole text needs.
            var fittingShare = MathF.Min(m_lineRemainWidth / size.X, 1f);
            count = (int)(fittingShare * text.Length);
            if (count <= 0)
            {
                Log.Warning("[RichText]Incorrect to handle rich text here, seems width is too small ...");
                count = 1;
            }
        }

        size = MeasureStart(count);
        if (size.X > m_lineRemainWidth)
        {
            while (count > 1 && size.X > m_lineRemainWidth)
            {
                count--;
                size = MeasureStart(count);
            }
        }
        else
        {
            while (count + 1 < text.Length && MeasureStart(count + 1).X <= m_lineRemainWidth) count++;
        }

        // Characters that form one letter must stay together, which can change the count once more.
        count = LineBreaks.FindCut(text, count);
        size = MeasureStart(count);
        return count;

        Vector2 MeasureStart(int characterCount)
        {
            proxy.SetText(piece, element, text[..characterCount]);
            return proxy.GetSize(piece);
        }
    }

    /// <summary>Makes a newly created object a part of this text. Logs an error when the object could not be created.</summary>
    GameObject? AddToText(RichElement element, GameObject? piece)
    {
        if (piece == null)
        {
            hasAllPieces = false;
            Log.Error("[RichText]Unable to create rich element : " + element);
        }
        else piece.Transform.SetParent(m_pivotTransform, keepWorld: false);
        return piece;
    }

    /// <summary>Appends a piece to the current line, and makes the line higher if needed.</summary>
    void PlaceInLine(RichElement element, GameObject piece, Vector2 size, string text)
    {
        if (lineCenters.Count == 0) lineCenters.Add(0f);
        var addedHeight = MathF.Max(size.Y - m_lineMaxHeight, 0f);
        m_lineMaxHeight += addedHeight;
        m_textDrawHeight += addedHeight;
        m_curlineWidth += size.X;
        m_textDrawWidth = MathF.Max(m_textDrawWidth, m_curlineWidth);
        m_lineRemainWidth -= size.X;
        lineCenters[^1] = m_renderPos.Y - m_lineMaxHeight * 0.5f;

        // ReadingOrder reads the direction of each piece from its characters. So a piece without text needs one, too, and gets a space.
        var textStart = fullText.Length;
        fullText.Append(text.Length > 0 ? text : " ");
        var textRange = textStart..fullText.Length;
        pieces.Add(new(element, piece, lineCenters.Count - 1, size, textRange) { Left = m_renderPos.X });
        m_renderPos.X += size.X;
    }

    /// <summary>Moves the text, so that its pivot lies at the position of this object.</summary>
    void HandlePivot()
    {
        if (m_pivot is < RichTextPivot.TopLeft or > RichTextPivot.BottomRight) return;
        // The enum lists three rows of three points, from the top left to the bottom right.
        int column = (int)m_pivot % 3, row = (int)m_pivot / 3;
        m_widget!.pivot = (PivotPoint)m_pivot;
        // In column 0, the text begins at the position of this object. In column 1, it moves to the left by half its width, and in column 2
        // by its whole width. The rows move it up in the same way.
        m_pivotTransform!.LocalPosition = new(m_textDrawWidth * column * -0.5f, m_textDrawHeight * row * 0.5f, 0f);
    }
}
