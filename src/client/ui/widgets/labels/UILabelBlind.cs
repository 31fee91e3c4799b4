using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>
/// Reveals a text like a window blind: every letter unfolds from one of its sides, or every row from its lower or upper edge.
/// </summary>
public sealed class UILabelBlind : Component
{
    public enum AnimationLetterDir { None, Horizontally, Vertically }

    /// <summary>Larger than any coordinate in a label. The search for the edges of a row starts from here.</summary>
    const float Far = 100000f;

    /// <summary>The lower and upper edge of each row of the text, and the index after its last letter.</summary>
    static readonly List<(float Bottom, float Top, int End)> rows = [];

    /// <summary>Horizontally unfolds each letter, Vertically each row. None shows the text without an animation.</summary>
    public AnimationLetterDir dir = AnimationLetterDir.Vertically;

    /// <summary>True to unfold from the right instead of the left side, or from the upper instead of the lower edge.</summary>
    public bool flip;

    /// <summary>Length of the animation, in seconds.</summary>
    public float duration = 1f;

    /// <summary>Time before the animation starts, in seconds.</summary>
    public float delay;

    /// <summary>Maps the time of the animation to the visible part of the letters. Both go from 0 to 1.</summary>
    public Curve animationCurve = Curve.Straight((0f, 0f), (1f, 1f));

    /// <summary>The label to animate, or null for the one on this object.</summary>
    public UILabel? m_Label;

    /// <summary>Game time at which the animation starts.</summary>
    float mStart;

    /// <summary>Progress of the animation, from 0 to 1.</summary>
    float mFactor;
    bool mFinished;

    /// <summary>The label to animate.</summary>
    public UILabel? mLabel
    {
        get
        {
            if (!m_Label.IsAlive()) m_Label = Get<UILabel>();
            return m_Label;
        }
    }

    /// <summary>Starts the animation from its beginning.</summary>
    public void ReplayBlind()
    {
        mFinished = false;
        mFactor = 0f;
        mStart = Clock.GameTime + delay;
        UpdateBlickEffect();
    }

    /// <summary>
    /// Shows the text as far as it has unfolded by now: the label fills its quads again, and <see cref="OnPostFill"/> then hides the rest.
    /// When the progress has reached 1, the whole text is visible and the animation ends.
    /// </summary>
    public void UpdateBlickEffect()
    {
        if (mFactor >= 1f)
        {
            mFactor = 1f;
            mFinished = true;
        }
        mLabel?.FillAgain();
    }

    protected override void OnEnabled()
    {
        if (mLabel is { } label) label.onFilled += OnPostFill;
        ReplayBlind();
    }

    protected override void OnDisabled()
    {
        if (mLabel is { } label) label.onFilled -= OnPostFill;
    }

    /// <summary>
    /// Advances the progress of the animation, which goes from 0 to 1, and has the label drawn with the new progress. The animation begins
    /// at its start time. Without a direction there is nothing to animate.
    /// </summary>
    protected override void OnFrame()
    {
        if (mFinished) return;
        if (dir == AnimationLetterDir.None) mFinished = true;
        else if (Clock.GameTime >= mStart)
        {
            mFactor = duration > 0f ? mFactor + Clock.Delta / duration : 1f;
            // This has the label drawn again. It also limits the progress to 1, and sets mFinished when the progress has reached 1.
            UpdateBlickEffect();
        }
    }

    /// <summary>Hides the part of the text that is not unfolded yet. The label calls this after filling its quads.</summary>
    void OnPostFill(Widget widget, int offset, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (dir == AnimationLetterDir.None) return;
        var newPositions = CollectionsMarshal.AsSpan(verts)[offset..];
        var newUvs = CollectionsMarshal.AsSpan(uvs)[offset..];
        var openShare = animationCurve.Evaluate(mFactor);
        if (dir == AnimationLetterDir.Horizontally)
        {
            OpenLetters(newPositions, newUvs, openShare);
            return;
        }
        // Each quad has four vertices. A letter has one quad, and one more for each copy in its shadow or outline.
        var letterCount = newPositions.Length / ((UILabel)widget).quadsPerCharacter / 4;
        OpenRows(newPositions, newUvs, openShare, letterCount);
    }

    /// <summary>
    /// Uncovers each letter from its left side, or from its right side with <see cref="flip"/>. The letter seems to slide out from there.
    /// openShare says how much of the letter is visible, from 0 to 1.
    /// </summary>
    void OpenLetters(Span<Vector3> positions, Span<Vector2> uvs, float openShare)
    {
        for (var first = 0; first + 3 < positions.Length; first += 4)
        {
            // The vertices of a letter are its bottom left, top left, top right and bottom right corner, in this order.
            int fixedBottom = first, fixedTop = first + 1, movingTop = first + 2, movingBottom = first + 3;
            if (flip)
            {
                (fixedBottom, movingBottom) = (movingBottom, fixedBottom);
                (fixedTop, movingTop) = (movingTop, fixedTop);
            }
            // The letter slides out from behind the fixed side, and the part that is still behind this side is hidden. So make the quad as
            // narrow as the visible part, and cut the hidden part off the texture.
            positions[movingBottom] = Vector3.Lerp(positions[fixedBottom], positions[movingBottom], openShare);
            positions[movingTop] = Vector3.Lerp(positions[fixedTop], positions[movingTop], openShare);
            uvs[fixedBottom] = Vector2.Lerp(uvs[movingBottom], uvs[fixedBottom], openShare);
            uvs[fixedTop] = Vector2.Lerp(uvs[movingTop], uvs[fixedTop], openShare);
        }
    }

    /// <summary>
    /// Uncovers each row from its lower edge upwards, or from its upper edge downwards with <see cref="flip"/>. openShare says how much of
    /// the row is visible, from 0 to 1.
    /// </summary>
    void OpenRows(Span<Vector3> positions, Span<Vector2> uvs, float openShare, int letterCount)
    {
        if (letterCount == 0) return;
        FindRows(positions, letterCount);
        // A label with a shadow or an outline contains several copies of all its letters, one after another.
        var copyLength = letterCount * 4;
        for (var copyStart = 0; copyStart + copyLength <= positions.Length; copyStart += copyLength)
        {
            var letter = 0;
            foreach (var (rowBottom, rowTop, rowEnd) in rows)
            {
                // The hidden part of the row's height. Its letters move by this distance: down, or up with flip.
                var shift = (flip ? rowTop - rowBottom : rowBottom - rowTop) * (1f - openShare);
                for (; letter < rowEnd; letter++)
                {
                    var first = copyStart + letter * 4;
                    OpenSide(positions, uvs, bottom: first, top: first + 1, shift, rowBottom, rowTop);
                    OpenSide(positions, uvs, bottom: first + 3, top: first + 2, shift, rowBottom, rowTop);
                }
            }
        }
    }

    /// <summary>
    /// Fits one side of a letter into the uncovered part of its row. This part begins at the lower edge of the row, so a tall letter shows
    /// its lower part first and grows upwards. With <see cref="flip"/>, a letter shows its upper part first and grows downwards.
    /// </summary>
    /// <remarks>
    /// Example without flip: half of a row from 0 to 40 is uncovered, so the shift is -20. A letter from 0 to 40 cannot move down, so only
    /// its lower half is visible, from 0 to 20. A letter from 25 to 35 moves down to 5 to 15, and stays whole.
    /// </remarks>
    /// <param name="bottom">Index of the lower vertex.</param>
    /// <param name="top">Index of the upper vertex.</param>
    /// <param name="shift">
    /// Height of the covered part of the row. It is negative, because the vertices move down, or positive with flip.
    /// </param>
    void OpenSide(Span<Vector3> positions, Span<Vector2> uvs, int bottom, int top, float shift, float rowBottom, float rowTop)
    {
        var fullHeight = positions[top].Y - positions[bottom].Y;
        // Move both vertices, but not beyond the edges of the row.
        positions[bottom].Y = Math.Clamp(positions[bottom].Y + shift, rowBottom, rowTop);
        positions[top].Y = Math.Clamp(positions[top].Y + shift, rowBottom, rowTop);
        if (fullHeight == 0f) return;
        // If an edge has stopped one of the vertices, the quad is now less high than the letter. So cut off the texture, too. Otherwise,
        // the whole letter would be squeezed into the quad.
        var visibleShare = MathF.Abs((positions[top].Y - positions[bottom].Y) / fullHeight);
        if (flip) uvs[bottom] = Vector2.Lerp(uvs[top], uvs[bottom], visibleShare);
        else uvs[top] = Vector2.Lerp(uvs[bottom], uvs[top], visibleShare);
    }

    /// <summary>
    /// Finds the lower and upper edge of each row, and where its letters end. A letter starts a new row when its centre is below all
    /// letters of the current row.
    /// </summary>
    static void FindRows(ReadOnlySpan<Vector3> positions, int letterCount)
    {
        rows.Clear();
        float rowBottom = Far, rowTop = -Far;
        for (var letter = 0; letter < letterCount; letter++)
        {
            // The shadow or outline is part of the letter, so measure all copies. The first two vertices of each copy are its bottom left
            // and top left corner.
            float letterBottom = Far, letterTop = -Far;
            for (var first = letter * 4; first < positions.Length; first += letterCount * 4)
            {
                letterBottom = MathF.Min(letterBottom, MathF.Min(positions[first].Y, positions[first + 1].Y));
                letterTop = MathF.Max(letterTop, MathF.Max(positions[first].Y, positions[first + 1].Y));
            }

            var letterCenter = (letterBottom + letterTop) * 0.5f;
            var startsNewRow = letter > 0 && rowBottom > letterCenter;
            if (startsNewRow)
            {
                rows.Add((rowBottom, rowTop, letter));
                rowBottom = letterBottom;
                rowTop = letterTop;
            }
            else
            {
                rowBottom = MathF.Min(rowBottom, letterBottom);
                rowTop = MathF.Max(rowTop, letterTop);
            }
        }
        rows.Add((rowBottom, rowTop, letterCount));
    }
}
