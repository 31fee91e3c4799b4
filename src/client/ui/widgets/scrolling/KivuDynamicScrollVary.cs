namespace Trelm.UI;

/// <summary>A long list with cells of different lengths in one column or row.</summary>
public sealed class KivuDynamicScrollVary : LongList
{
    const float TopStrength = 100f;

    /// <summary>Where the first cell stands.</summary>
    public Vector2 m_offset;

    /// <summary>Cells kept beyond the view.</summary>
    public int m_ExtraCnt;

    /// <summary>Cells made in advance.</summary>
    public int m_defaultPoolSize;
    public KivuDynamicScrollInitEffectBase? m_initEffectBase;

    float[] m_lengths = [];

    /// <summary>Where each cell begins, and at the end where the last one ends.</summary>
    float[] begins = [0f];
    float viewLength;

    /// <summary>The items have not been seen yet.</summary>
    bool isNew;

    /// <param name="lengths">How long each item is along the scrolling.</param>
    /// <param name="fillItemAction">Gets the cell's object and the index of its data.</param>
    [Exposed]
    public void InitDynamicScroll(float[] lengths, Action<GameObject, int>? fillItemAction, bool force2Top)
    {
        m_lengths = lengths;
        begins = new float[lengths.Length + 1];
        for (var i = 0; i < lengths.Length; i++) begins[i + 1] = begins[i] + lengths[i];
        if (force2Top) Move2Pos(Vector3.Zero, TopStrength);
        BuildPool(m_defaultPoolSize);
        isNew = true;
        Fill(lengths.Length, fillItemAction);
    }

    /// <summary>Glides there; greater speeds arrive sooner.</summary>
    [Exposed]
    public void Move2Pos(Vector3 position, float speed)
    {
        if (m_scroll.IsAlive()) m_scroll.StartSpring(position, speed);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        BuildPool(m_defaultPoolSize);
    }

    protected override void OnFilled()
    {
        if (isNew) Enter(m_initEffectBase, EndIndex - 1);
        isNew = false;
    }

    protected override void OnView(Vector2 size) => viewLength = isVertical ? size.Y : size.X;

    protected override (int Start, int End) RangeAt(Vector3 scrolled)
    {
        var from = isVertical ? MathF.Max(scrolled.Y, 0f) : MathF.Abs(MathF.Min(scrolled.X, 0f));
        // beyond the end the first ones show
        if (from > begins[^1]) from = 0f;
        var start = FirstAt(from);
        var end = start;
        while (end + 1 < m_lengths.Length && begins[end + 1] <= from + viewLength) end++;
        return (start, Math.Min(end + m_ExtraCnt, m_lengths.Length - 1));
    }

    protected override Vector3 PlaceOf(int index) =>
        isVertical ? new(m_offset.X, m_offset.Y - begins[index], 0f) : new(m_offset.X + begins[index], m_offset.Y, 0f);

    protected override Vector2 SizeOf(int index) => isVertical ? new(0f, m_lengths[index]) : new(m_lengths[index], 0f);

    /// <summary>The first item that ends at or behind a place.</summary>
    int FirstAt(float place)
    {
        var end = Array.BinarySearch(begins, 1, m_lengths.Length, place);
        if (end < 0) return ~end - 1;
        // of several that end there, items without length, the first counts
        while (end > 1 && begins[end - 1] == place) end--;
        return end - 1;
    }
}
