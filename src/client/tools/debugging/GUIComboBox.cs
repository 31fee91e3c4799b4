namespace Trelm.Tools;

/// <summary>A drop-down list of the immediate GUI. It stays the same object from frame to frame, and hangs below its button.</summary>
public class GUIComboBox(string[] listContent)
{
    /// <summary>More rows scroll.</summary>
    const int MostRows = 3;

    const float BarWidth = 4f;

    /// <summary>The next list that is drawn closes.</summary>
    static bool forceToUnShow;

    /// <summary>The one that was opened last.</summary>
    static GUIComboBox? lastOpened;

    Vector2 m_scrollPos;

    static GUIComboBox() => App.RunEnded += static () => (forceToUnShow, lastOpened) = (false, null);

    /// <summary>Whether the list is open.</summary>
    public bool isClickedComboButton { get; private set; }

    /// <summary>What the button takes, and the list while it is open.</summary>
    public float GetHeight(float rowHeight) => isClickedComboButton ? rowHeight * (1 + VisibleRows) : rowHeight;

    int VisibleRows => Math.Min(listContent.Length, MostRows);

    /// <param name="rect">The button's place.</param>
    /// <returns>The chosen entry.</returns>
    public virtual int Show(Rect rect, int selectedIdx)
    {
        if (forceToUnShow) (forceToUnShow, isClickedComboButton) = (false, false);
        var isDone = isClickedComboButton && Input.TouchCount > 0 && Input.GetTouch(0).Phase == TouchPhase.Ended;
        if (Gui.Button(rect, listContent[selectedIdx]))
        {
            forceToUnShow = lastOpened is not null && lastOpened != this;
            lastOpened = this;
            isClickedComboButton = true;
        }
        if (isClickedComboButton) selectedIdx = ShowList(rect with { Y = rect.Y + rect.Height, Height = rect.Height * VisibleRows }, rect.Height, selectedIdx);
        if (isDone && !Gui.IsScrolling) isClickedComboButton = false;
        return selectedIdx;
    }

    int ShowList(Rect rect, float rowHeight, int selectedIdx)
    {
        var height = rowHeight * listContent.Length;
        m_scrollPos = Gui.BeginScroll(rect, m_scrollPos, new(rect.Width, height));
        for (var i = 0; i < listContent.Length; i++)
            if (Gui.Toggle(new(0f, i * rowHeight, rect.Width, rowHeight), i == selectedIdx, listContent[i]) != (i == selectedIdx)) selectedIdx = i;
        Gui.EndScroll();
        if (height > rect.Height) Gui.Box(new(rect.X + rect.Width - BarWidth, rect.Y + m_scrollPos.Y * rect.Height / height, BarWidth, rect.Height * rect.Height / height));
        return selectedIdx;
    }
}
