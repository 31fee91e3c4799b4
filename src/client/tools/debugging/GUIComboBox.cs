namespace Trelm.Tools;

/// <summary>
/// A drop-down list for the immediate GUI: a button, and a list that opens below it. Use the same object in every frame, because it
/// remembers whether the list is open.
/// </summary>
public class GUIComboBox(string[] listContent)
{
    /// <summary>Number of rows that an open list shows at once. Longer lists can be scrolled.</summary>
    const int MaxVisibleRows = 3;

    const float ScrollBarWidth = 4f;

    /// <summary>True when the list that is drawn next has to close itself. All lists share this flag.</summary>
    static bool forceToUnShow;

    /// <summary>The list whose button was pressed last. All lists share this field.</summary>
    static GUIComboBox? lastOpened;

    Vector2 m_scrollPos;

    static GUIComboBox() => App.RunEnded += static () =>
    {
        forceToUnShow = false;
        lastOpened = null;
    };

    /// <summary>True while the list is open.</summary>
    public bool isClickedComboButton { get; private set; }

    /// <summary>Returns the height of the button, plus that of the list while it is open.</summary>
    public float GetHeight(float rowHeight) => isClickedComboButton ? rowHeight * (1 + VisibleRows) : rowHeight;

    int VisibleRows => Math.Min(listContent.Length, MaxVisibleRows);

    /// <summary>Draws the button, and the list below it while it is open.</summary>
    /// <param name="rect">Position and size of the button.</param>
    /// <param name="selectedIdx">Index of the entry that is selected now.</param>
    /// <returns>Index of the selected entry.</returns>
    public virtual int Show(Rect rect, int selectedIdx)
    {
        // All lists share this flag. Another list has set it when it was opened.
        if (forceToUnShow)
        {
            forceToUnShow = false;
            isClickedComboButton = false;
        }
        // The end of a touch closes an open list. Close it only at the end of this method, because ShowList() first has to select the entry
        // that was touched.
        var endsTouchWhileOpen = isClickedComboButton && Input.TouchCount > 0 && Input.GetTouch(0).Phase == TouchPhase.Ended;
        if (Gui.Button(rect, listContent[selectedIdx]))
        {
            // Tell the list that is drawn next to close. With more than two lists, this may be one that is closed already. The open list
            // then still closes at the end of its own Show(), because the touch that pressed this button has ended.
            forceToUnShow = lastOpened is not null && lastOpened != this;
            lastOpened = this;
            isClickedComboButton = true;
        }
        if (isClickedComboButton)
        {
            var listRect = rect with { Y = rect.Y + rect.Height, Height = rect.Height * VisibleRows };
            selectedIdx = ShowList(listRect, rect.Height, selectedIdx);
        }
        // A touch that has scrolled the list leaves it open.
        if (endsTouchWhileOpen && !Gui.IsScrolling) isClickedComboButton = false;
        return selectedIdx;
    }

    /// <summary>Draws the open list and returns the index of the selected entry.</summary>
    int ShowList(Rect rect, float rowHeight, int selectedIdx)
    {
        var contentHeight = rowHeight * listContent.Length;
        m_scrollPos = Gui.BeginScroll(rect, m_scrollPos, new(rect.Width, contentHeight));
        for (var i = 0; i < listContent.Length; i++)
        {
            var isSelected = i == selectedIdx;
            Rect row = new(0f, i * rowHeight, rect.Width, rowHeight);
            var wasTapped = Gui.Toggle(row, isSelected, listContent[i]) != isSelected;
            if (wasTapped) selectedIdx = i;
        }
        Gui.EndScroll();
        if (contentHeight > rect.Height) DrawScrollBar(rect, contentHeight);
        return selectedIdx;
    }

    /// <summary>Draws a bar whose height and position show which part of the content is visible.</summary>
    void DrawScrollBar(Rect list, float contentHeight)
    {
        var x = list.X + list.Width - ScrollBarWidth;
        var y = list.Y + m_scrollPos.Y * list.Height / contentHeight;
        Gui.Box(new(x, y, ScrollBarWidth, list.Height * list.Height / contentHeight));
    }
}
