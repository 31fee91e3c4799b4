using System.Diagnostics.CodeAnalysis;

namespace Trelm.UI;

/// <summary>
/// An input field for one line of text. If the text is too long for the label, the label shows the part around the caret.
/// </summary>
public sealed class TextField : Component, IUIEventFuncRef
{
    public enum TextKind { Standard, Password }

    /// <summary>The bullet that replaces each character of a password.</summary>
    const char PasswordMark = '\u2022';

    /// <summary>Height of the line under text that is being composed, in UI units.</summary>
    const float UnderlineHeight = 2f;

    static readonly TextLayout layout = new();
    static readonly List<TextCharacter> characters = [];

    [Serialised("value")] string mValue = "";

    /// <summary>The label that shows the text.</summary>
    public UILabel? label;

    /// <summary>Text that is shown at half opacity while the field is empty.</summary>
    public string placeholder = "";

    /// <summary>Maximum number of characters, or 0 for no limit.</summary>
    public int maxLength;
    public TextKind textKind;
    public Color caretColor = Color.White, selectionColor = new(0.45f, 0.7f, 1f, 0.35f);
    public EventList onSubmit = new(), onChange = new();

    /// <summary>Called when the player presses the return key.</summary>
    [NonSerialized] public Action? onInputSubmit;

    /// <summary>
    /// Called after the text has changed. The argument is true if the player typed, and false if the program set the value.
    /// </summary>
    [NonSerialized] public Action<bool>? onInputValueChange;

    /// <summary>Called when the field has gained the keyboard focus (true) or lost it (false).</summary>
    [NonSerialized] public Action<bool>? onInputValueSelected;

    /// <summary>The text that is being edited, with the caret and the selection.</summary>
    readonly EditLine line = new();

    /// <summary>
    /// The widget that draws the caret and the selection. It is created when the field gets the focus for the first time.
    /// </summary>
    TextFieldMarks? marks;
    Color textColor;

    /// <summary>
    /// Text that is still being composed with an input method, which builds for example a Chinese character from several keys. It is shown,
    /// but not yet part of the value.
    /// </summary>
    string composed = "";

    /// <summary>Index of the caret in <see cref="composed"/>.</summary>
    int caretInComposed;

    /// <summary>Index in the text of the first character that the label shows.</summary>
    int firstShownIndex;
    bool initialised, selected;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    /// <summary>The text in the field. A value that is longer than the maximum length is cut off.</summary>
    [Exposed, AllowNull] public string value
    {
        get => initialised ? line.Text : mValue;
        set
        {
            value ??= "";
            if (value == this.value) return;
            Initialise();
            // Unlike Set, Insert cuts the text off at the maximum length.
            line.Set("");
            line.Insert(value, maxLength);
            Show();
            ReportChange(typed: false);
        }
    }

    /// <summary>True while the field has the keyboard focus.</summary>
    [Exposed] public bool isSelected
    {
        get => selected;
        set
        {
            if (value != selected) WidgetEvents.focusedObject = value ? Object : null;
        }
    }

    protected override void OnStarted()
    {
        Initialise();
        Show();
    }

    protected override void OnDisabled()
    {
        // Give up the focus. Otherwise the next touch on this field would not select it, because the focused object would stay the same.
        if (WidgetEvents.focusedObject == Object) WidgetEvents.focusedObject = null;
        SetSelected(false);
    }

    protected override void OnRelease() => this.DisposeAllEventFuncRef();

    void OnSelect(bool selected) => SetSelected(selected);

    void OnPress(bool pressed)
    {
        if (pressed) FollowFinger(select: Input.IsDown(Key.Shift));
    }

    void OnDrag(Vector2 delta) => FollowFinger(select: true);

    void OnDoubleClick()
    {
        SelectAll();
        Show();
    }

    /// <summary>Handles the keys for moving, selecting and deleting. Typed characters arrive in <see cref="Type"/> instead.</summary>
    void OnKey(Key key)
    {
        // While an input method composes a character, it handles the keys itself.
        if (!selected || composed.Length > 0) return;
        var textBefore = line.Text;
        var select = Input.IsDown(Key.Shift);
        switch (key)
        {
            case Key.Backspace: line.Erase(forward: false); break;
            case Key.Delete: line.Erase(forward: true); break;
            // In a right-to-left text, the next character is to the left.
            case Key.Left: MoveCaret(forward: ReadsFromRight, select); break;
            case Key.Right: MoveCaret(forward: !ReadsFromRight, select); break;
            case Key.Home: line.MoveTo(0, select); break;
            case Key.End: line.MoveTo(line.Text.Length, select); break;
            case Key.A when Input.IsDown(Key.Control): SelectAll(); break;
            case Key.C when Input.IsDown(Key.Control): CopySelection(); break;
            case Key.X when Input.IsDown(Key.Control): CutSelection(); break;
            case Key.V when Input.IsDown(Key.Control): line.Insert(Clipboard.Text, maxLength); break;
            default: return;
        }
        Show();
        if (line.Text != textBefore) ReportChange(typed: true);
    }

    void OnSubmit()
    {
        if (!selected || composed.Length > 0) return;
        onSubmit.Invoke();
        onInputSubmit?.Invoke();
    }

    bool ReadsFromRight => label.IsAlive() && label.readsFromRight;

    /// <summary>
    /// Moves the caret by one character. If a text was selected and select is false, moves it to one end of this text instead.
    /// </summary>
    void MoveCaret(bool forward, bool select)
    {
        var hasSelection = line.Start != line.End;
        if (hasSelection && !select) line.MoveTo(forward ? line.End : line.Start);
        else line.MoveTo(line.IndexBeside(line.Caret, forward), select);
    }

    void SelectAll()
    {
        line.MoveTo(0);
        line.MoveTo(line.Text.Length, select: true);
    }

    /// <summary>Copies the selection to the clipboard, but never a password. Returns true if anything was copied.</summary>
    bool CopySelection()
    {
        if (textKind == TextKind.Password || line.Selected.Length == 0) return false;
        Clipboard.Text = line.Selected;
        return true;
    }

    void CutSelection()
    {
        if (CopySelection()) line.Erase(forward: true);
    }

    /// <summary>Starts or stops the text input, when the field has gained or lost the keyboard focus.</summary>
    void SetSelected(bool value)
    {
        if (selected == value) return;
        selected = value;
        composed = "";
        Input.TextEntered -= Type;
        Input.TextComposed -= Compose;
        if (selected)
        {
            Input.TextEntered += Type;
            Input.TextComposed += Compose;
            TextInput.Start(ScreenArea());
        }
        else TextInput.Stop();
        Show();
        onInputValueSelected?.Invoke(selected);
    }

    /// <summary>Inserts text that the player has typed.</summary>
    void Type(string typed)
    {
        composed = "";
        var textBefore = line.Text;
        line.Insert(typed, maxLength);
        Show();
        if (line.Text != textBefore) ReportChange(typed: true);
    }

    /// <summary>Shows the text that the player is composing with an input method, with the caret at an index in this text.</summary>
    void Compose(string text, int caret)
    {
        composed = text;
        caretInComposed = Math.Clamp(caret, 0, text.Length);
        Show();
    }

    /// <summary>Stores the new value and calls the listeners.</summary>
    void ReportChange(bool typed)
    {
        mValue = line.Text;
        onChange.Invoke();
        onInputValueChange?.Invoke(typed);
    }

    /// <summary>Sets up the field when it is used for the first time, which can be before it starts.</summary>
    void Initialise()
    {
        if (initialised) return;
        initialised = true;
        line.Insert(mValue, maxLength);
        if (!label.IsAlive()) return;
        // Remember the colour of the text, because the label gets a paler one while it shows the placeholder.
        textColor = label.color;
        label.useMarkup = false;
        label.overflow = LabelOverflow.ClampContent;
        // When the label is resized, more or less of the text fits into it.
        label.onChange += Show;
    }

    /// <summary>Updates the label: it shows the text, including text that is being composed, or the placeholder if there is none.</summary>
    void Show()
    {
        if (!initialised || !label.IsAlive()) return;
        var text = textKind == TextKind.Password ? new string(PasswordMark, line.Text.Length) : line.Text;
        var caret = line.Caret;
        if (composed.Length > 0)
        {
            // The composed text takes the place of the selection.
            text = string.Concat(text.AsSpan(0, line.Start), composed, text.AsSpan(line.End));
            caret = line.Start + caretInComposed;
        }
        var isEmpty = text.Length == 0;
        // The placeholder is half transparent.
        label.color = isEmpty ? textColor with { A = textColor.A * 0.5f } : textColor;
        label.text = isEmpty ? placeholder : CutAround(text, caret);
        UpdateMarks(caret, isEmpty);
    }

    /// <summary>
    /// Returns the part of the text that fits into the label. This part moves only as far as necessary to contain the caret.
    /// </summary>
    string CutAround(string text, int caret)
    {
        if (label!.font is not { } font || font == null) return text;
        layout.Read(font, text);
        layout.Arrange(label.fontSize);
        // Only the widths of the characters are needed, not their positions in the label. So the width of the box does not matter.
        layout.Place(boxWidth: 0f);
        layout.GetCharacters(characters);

        // Begin with the character that was the first one before, unless the caret is in front of it.
        var caretCharacter = CharacterAt(caret);
        var previousFirst = CharacterAt(firstShownIndex);
        // The text has become so short that it ends before the previous first character. So show it from its start.
        if (previousFirst == characters.Count) previousFirst = 0;
        var first = Math.Min(previousFirst, caretCharacter);

        // Take all characters up to the caret, and drop some from the beginning if they are too wide.
        var end = first;
        var freeWidth = (float)label.width;
        for (; end < caretCharacter; end++) freeWidth -= WidthOf(end);
        for (; freeWidth < 0f && first < end; first++) freeWidth += WidthOf(first);

        // Fill the free space with the characters after the caret. If the text ends before that, continue with the characters in front of
        // the first shown one.
        for (; end < characters.Count && freeWidth >= WidthOf(end); end++) freeWidth -= WidthOf(end);
        if (end == characters.Count)
            for (; first > 0 && freeWidth >= WidthOf(first - 1); first--) freeWidth -= WidthOf(first - 1);

        firstShownIndex = IndexOf(first);
        return text[firstShownIndex..IndexOf(end)];

        // Returns the first character at or after an index in the text, or the number of characters if there is none.
        int CharacterAt(int index)
        {
            var character = 0;
            while (character < characters.Count && characters[character].Index < index) character++;
            return character;
        }

        // Returns the index in the text at which a character begins. After the last character, this is the end of the text.
        int IndexOf(int character) => character < characters.Count ? characters[character].Index : text.Length;
        float WidthOf(int character) => characters[character].Right - characters[character].Left;
    }

    /// <summary>Draws the caret, the selection, and a line under text that is being composed.</summary>
    void UpdateMarks(int caret, bool isEmpty)
    {
        // A field that has never had the focus needs no marks.
        if (!selected && marks is null) return;
        if (!marks.IsAlive())
        {
            marks = new GameObject("marks") { Layer = label!.Object.Layer }.Add<TextFieldMarks>();
            marks.Transform.SetParent(label.Transform, keepWorld: false);
        }
        marks.depth = label!.depth;
        marks.Clear();
        if (!selected) return;

        label.GetCharacters(characters);
        // While the field is empty, the label shows the placeholder, which cannot be selected.
        if (isEmpty) characters.Clear();
        var origin = label.textOrigin;
        var bottom = origin.Y - label.fontSize;
        // Mark the selected text, which lies between line.Start and line.End. Text that is being composed takes its place and is marked
        // instead.
        var isComposing = composed.Length > 0;
        var markedStart = line.Start;
        var markedEnd = isComposing ? line.Start + composed.Length : line.End;
        foreach (var character in characters)
        {
            var index = character.Index + firstShownIndex;
            if (index < markedStart || index >= markedEnd) continue;
            var left = origin.X + character.Left;
            var width = character.Right - character.Left;
            if (isComposing) marks.Add(new(left, bottom - UnderlineHeight, width, UnderlineHeight), caretColor);
            else marks.Add(new(left, bottom, width, label.fontSize), selectionColor);
        }
        marks.SetCaret(origin.X + CaretX(caret - firstShownIndex), bottom, label.fontSize, caretColor);
    }

    /// <summary>Returns the x position of the caret: in front of the character that follows it, or after the last character.</summary>
    float CaretX(int caret)
    {
        foreach (var character in characters)
            if (character.Index >= caret) return character.RightToLeft ? character.Right : character.Left;
        if (characters is [.., var last]) return last.RightToLeft ? last.Left : last.Right;
        return label!.emptyTextX;
    }

    /// <summary>Moves the caret to the position of the touch.</summary>
    void FollowFinger(bool select)
    {
        if (!label.IsAlive() || WidgetEvents.activeTouch is not { } touch) return;
        if (!WidgetEvents.TryGetPoint(label.Transform, touch.pos, out var point)) return;
        line.MoveTo(line.Text.Length > 0 ? NearestIndex(point.X) : 0, select);
        Show();
    }

    /// <summary>Returns the index in the text that has its caret position nearest to an x position in the label's space.</summary>
    int NearestIndex(float labelX)
    {
        label!.GetCharacters(characters);
        var x = labelX - label.textOrigin.X;
        var nearestIndex = 0;
        var nearestDistance = float.PositiveInfinity;
        foreach (var character in characters)
        {
            var index = character.Index + firstShownIndex;
            // The caret can be placed in front of the character and behind it. A right-to-left character begins at its right side.
            var distanceToStart = MathF.Abs(x - (character.RightToLeft ? character.Right : character.Left));
            var distanceToEnd = MathF.Abs(x - (character.RightToLeft ? character.Left : character.Right));
            if (distanceToStart < nearestDistance)
            {
                nearestDistance = distanceToStart;
                nearestIndex = index;
            }
            if (distanceToEnd < nearestDistance)
            {
                nearestDistance = distanceToEnd;
                nearestIndex = line.IndexBeside(index, forward: true);
            }
        }
        return nearestIndex;
    }

    /// <summary>
    /// Returns the area of the label on the screen, in pixels. The system keeps it free when it shows suggestions for the input.
    /// </summary>
    Rect ScreenArea()
    {
        if (!label.IsAlive() || WidgetEvents.mainCamera is not { } camera) return default;
        var area = label.localRect;
        var bottomLeft = camera.WorldToScreen(label.Transform.ToWorldPoint(new(area.X, area.Y, 0f)));
        var topRight = camera.WorldToScreen(label.Transform.ToWorldPoint(new(area.Right, area.Top, 0f)));
        return Rect.FromEdges(bottomLeft.X, bottomLeft.Y, topRight.X, topRight.Y);
    }
}
