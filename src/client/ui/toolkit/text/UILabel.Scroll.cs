namespace Trelm.UI;

/// <summary>The overflow mode Scroll: a text that is too long moves through the label, and is cut off at the left and right edge.</summary>
public sealed partial class UILabel
{
    const float ScrollTextWidth = 1000000f;

    /// <summary>Speed of the text in UI units per second.</summary>
    public float mOverflowScrollSpeed = 20f;

    /// <summary>Seconds that the text stands still at its beginning, and when its end has become visible.</summary>
    public float mOverflowScrollStartPause = 1f, mOverflowScrollEndPause = 1f;

    readonly List<Vector3> _scrollVerts = [];
    readonly List<Vector2> _scrollUvs = [];
    readonly List<Color> _scrollCols = [];
    float _scrollOffsetMinX, _scrollTextStartX, _curScrollOffsetX, _curStartPauseTime, _curEndPauseTime;

    /// <summary>Stores the quads of the whole text and restarts the scrolling.</summary>
    public void OnPostFillWhenScroll(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        _scrollVerts.Clear();
        _scrollVerts.AddRange(verts);
        _scrollUvs.Clear();
        _scrollUvs.AddRange(uvs);
        _scrollCols.Clear();
        _scrollCols.AddRange(cols);
        _curScrollOffsetX = _curStartPauseTime = _curEndPauseTime = 0f;
        if (verts.Count > 0)
        {
            _scrollOffsetMinX = mWidth - (verts[^1].X - verts[0].X);
            _scrollTextStartX = verts[0].X;
        }
        UpdateScrollTextPos(geometry);
    }

    /// <summary>Moves the text forward, and fills the geometry with the part that is visible.</summary>
    public void UpdateScrollTextPos(WidgetQuads geometry)
    {
        geometry.Clear();
        MoveScroll();

        var rest = 0f;
        if (_scrollOffsetMinX > 0f)
            rest = mAlignment switch
            {
                LabelAlignment.Automatic or LabelAlignment.Center => _scrollOffsetMinX * 0.5f,
                LabelAlignment.Right => _scrollOffsetMinX,
                _ => 0f,
            };
        float start = _scrollTextStartX, left = start - _curScrollOffsetX, right = left + mWidth, shift = rest + _curScrollOffsetX;
        for (var i = 0; i + 3 < _scrollVerts.Count; i += 4)
        {
            float from = _scrollVerts[i].X, to = _scrollVerts[i + 2].X;
            if (to < left || from > right || from < left && to > right) continue;
            if (from < left) Add(i, start + rest, to + shift, cut: Maths.Clamp01((left - from) / (to - from)), atLeft: true);
            else if (to > right) Add(i, from + shift, start + mWidth + rest, cut: Maths.Clamp01((right - from) / (to - from)), atLeft: false);
            else Add(i, from + shift, to + shift, cut: -1f, atLeft: false);
        }

        void Add(int quad, float x0, float x1, float cut, bool atLeft)
        {
            var first = geometry.uvs.Count;
            for (var i = quad; i < quad + 4; i++)
            {
                geometry.verts.Add(_scrollVerts[i] with { X = i < quad + 2 ? x0 : x1 });
                geometry.uvs.Add(_scrollUvs[i]);
                geometry.cols.Add(_scrollCols[i]);
            }
            if (cut < 0f) return;
            Vector2 a = _scrollUvs[quad], c = _scrollUvs[quad + 2];
            // Glyphs can be rotated by 90 degrees in the texture. For these, v runs along the width of the letter instead of u.
            var upright = MathF.Abs(a.X - _scrollUvs[quad + 3].X) > 0.00001f;
            for (var i = atLeft ? first : first + 2; i < (atLeft ? first + 2 : first + 4); i++)
                geometry.uvs[i] = upright
                    ? geometry.uvs[i] with { X = Maths.Lerp(a.X, c.X, cut) }
                    : geometry.uvs[i] with { Y = Maths.Lerp(a.Y, c.Y, cut) };
        }
    }

    protected override void OnLateFrame()
    {
        if (mOverflow != LabelOverflow.Scroll || _scrollOffsetMinX > 0f || _scrollVerts.Count == 0 || panel is not { } owner) return;
        if (_scrollVerts.Count != _scrollUvs.Count || _scrollVerts.Count != _scrollCols.Count) return;
        UpdateScrollTextPos(geometry);
        var worldToPanel = owner.Transform.WorldToLocal;
        geometry.MoveToPanel(worldToPanel * Transform.LocalToWorld, worldToPanel, owner.writesNormals);
        if (batch is { } call) call.isDirty = true;
    }

    void MoveScroll()
    {
        if (_curScrollOffsetX < _scrollOffsetMinX)
        {
            if (_curEndPauseTime > mOverflowScrollEndPause) _curScrollOffsetX = 0f;
            else _curEndPauseTime += Clock.Delta;
            _curStartPauseTime = 0f;
        }
        else
        {
            if (_curStartPauseTime > mOverflowScrollStartPause) _curScrollOffsetX -= Clock.Delta * mOverflowScrollSpeed;
            else _curStartPauseTime += Clock.Delta;
            _curEndPauseTime = 0f;
        }
    }
}
