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

    static readonly List<(float Bottom, float Top, int End)> rows = [];

    public AnimationLetterDir dir = AnimationLetterDir.Vertically;

    /// <summary>True to unfold from the right instead of the left side, or from the upper instead of the lower edge.</summary>
    public bool flip;

    /// <summary>Length of the animation and the delay before it starts, in seconds.</summary>
    public float duration = 1f, delay;

    public Curve animationCurve = Curve.Straight((0f, 0f), (1f, 1f));
    public UILabel? m_Label;

    float mStart, mFactor;
    bool mFinished;

    public UILabel? mLabel => m_Label.IsAlive() ? m_Label : m_Label = Get<UILabel>();

    public void ReplayBlind()
    {
        mFinished = false;
        mFactor = 0f;
        mStart = Clock.GameTime + delay;
        UpdateBlickEffect();
    }

    public void UpdateBlickEffect()
    {
        if (mFactor >= 1f) (mFactor, mFinished) = (1f, true);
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

    protected override void OnFrame()
    {
        if (mFinished) return;
        if (dir == AnimationLetterDir.None) mFinished = true;
        else if (Clock.GameTime >= mStart)
        {
            mFactor = duration > 0f ? mFactor + Clock.Delta / duration : 1f;
            UpdateBlickEffect();
        }
    }

    void OnPostFill(Widget widget, int offset, List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (dir == AnimationLetterDir.None) return;
        var points = CollectionsMarshal.AsSpan(verts)[offset..];
        var places = CollectionsMarshal.AsSpan(uvs)[offset..];
        var open = animationCurve.Evaluate(mFactor);
        if (dir == AnimationLetterDir.Horizontally) OpenLetters(points, places, open);
        else OpenRows(points, places, open, points.Length / ((UILabel)widget).quadsPerCharacter / 4);
    }

    // The vertices of a quad are its bottom left, top left, top right and bottom right corner, in this order.
    void OpenLetters(Span<Vector3> points, Span<Vector2> uvs, float open)
    {
        for (var i = 0; i + 3 < points.Length; i += 4)
        {
            int leftBottom = i, leftTop = i + 1, rightTop = i + 2, rightBottom = i + 3;
            if (flip) (leftBottom, leftTop, rightTop, rightBottom) = (rightBottom, rightTop, leftTop, leftBottom);
            points[rightBottom] = Vector3.Lerp(points[leftBottom], points[rightBottom], open);
            points[rightTop] = Vector3.Lerp(points[leftTop], points[rightTop], open);
            uvs[leftBottom] = Vector2.Lerp(uvs[rightBottom], uvs[leftBottom], open);
            uvs[leftTop] = Vector2.Lerp(uvs[rightTop], uvs[leftTop], open);
        }
    }

    void OpenRows(Span<Vector3> points, Span<Vector2> uvs, float open, int letters)
    {
        if (letters == 0) return;
        FindRows(points, letters);
        for (var block = 0; block + letters * 4 <= points.Length; block += letters * 4)
        {
            var letter = 0;
            foreach (var (bottom, top, end) in rows)
            {
                var shift = (flip ? top - bottom : bottom - top) * (1f - open);
                for (; letter < end; letter++)
                    for (var side = 0; side < 2; side++)
                    {
                        int low = block + letter * 4 + side * 3, high = block + letter * 4 + 1 + side;
                        var height = points[high].Y - points[low].Y;
                        points[low].Y = Math.Clamp(points[low].Y + shift, bottom, top);
                        points[high].Y = Math.Clamp(points[high].Y + shift, bottom, top);
                        if (height == 0f) continue;
                        var left = MathF.Abs((points[high].Y - points[low].Y) / height);
                        if (flip) uvs[low] = Vector2.Lerp(uvs[high], uvs[low], left);
                        else uvs[high] = Vector2.Lerp(uvs[low], uvs[high], left);
                    }
            }
        }
    }

    /// <summary>
    /// Finds the lower and upper edge of each row, and where its letters end. A letter starts a new row when its centre is below all
    /// letters of the current row.
    /// </summary>
    static void FindRows(ReadOnlySpan<Vector3> points, int letters)
    {
        rows.Clear();
        var (bottom, top) = (Far, -Far);
        for (var i = 0; i < letters; i++)
        {
            var (low, high) = (Far, -Far);
            for (var at = i * 4; at < points.Length; at += letters * 4)
            {
                low = MathF.Min(low, MathF.Min(points[at].Y, points[at + 1].Y));
                high = MathF.Max(high, MathF.Max(points[at].Y, points[at + 1].Y));
            }
            if (i > 0 && bottom > (low + high) * 0.5f)
            {
                rows.Add((bottom, top, i));
                (bottom, top) = (low, high);
            }
            else (bottom, top) = (MathF.Min(bottom, low), MathF.Max(top, high));
        }
        rows.Add((bottom, top, letters));
    }
}
