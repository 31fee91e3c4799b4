namespace Trelm.UI;

/// <summary>The overflow mode Scroll: a text that is too long moves through the label, and is cut off at the left and right edge.</summary>
public sealed partial class UILabel
{
    /// <summary>Width in which a scrolling text is laid out. No text is wider, so the lines never break.</summary>
    const float ScrollTextWidth = 1000000f;

    /// <summary>Speed of the text in UI units per second.</summary>
    public float mOverflowScrollSpeed = 20f;

    /// <summary>Seconds that the text stands still at its beginning, and when its end has become visible.</summary>
    public float mOverflowScrollStartPause = 1f, mOverflowScrollEndPause = 1f;

    // The quads of the whole text, as they lie before scrolling. Each quad has four entries in each list.
    readonly List<Vector3> _scrollVerts = [];
    readonly List<Vector2> _scrollUvs = [];
    readonly List<Color> _scrollCols = [];

    /// <summary>
    /// Width of the label minus width of the text. It is positive if the text fits. Otherwise, it is the value of
    /// <see cref="_curScrollOffsetX"/> at which the end of the text becomes visible.
    /// </summary>
    float _scrollOffsetMinX;

    /// <summary>Left edge of the text before scrolling.</summary>
    float _scrollTextStartX;

    /// <summary>Offset by which the text has moved. It is 0 at the beginning of the text, and negative after that.</summary>
    float _curScrollOffsetX;

    /// <summary>Seconds that the text has waited at its beginning and at its end.</summary>
    float _curStartPauseTime, _curEndPauseTime;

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
            // The letters are sorted from left to right. The first vertex lies at the left side of a letter, and the last one at the right.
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

        // _scrollOffsetMinX is the width of the label minus the width of the text. If it is positive, the text fits. Such a text does not
        // move, and is placed by the alignment.
        var alignmentOffset = 0f;
        if (_scrollOffsetMinX > 0f)
            alignmentOffset = mAlignment switch
            {
                LabelAlignment.Automatic or LabelAlignment.Center => _scrollOffsetMinX * 0.5f,
                LabelAlignment.Right => _scrollOffsetMinX,
                _ => 0f,
            };

        // The stored quads do not move. Compare them with the visible range, and shift those in it to their place in the label.
        // The scroll offset is 0 at the beginning of the text, and becomes negative while the text moves to the left.
        var textStart = _scrollTextStartX;
        var visibleLeft = textStart - _curScrollOffsetX;
        var visibleRight = visibleLeft + mWidth;
        var shift = alignmentOffset + _curScrollOffsetX;
        for (var i = 0; i + 3 < _scrollVerts.Count; i += 4)
        {
            var quadLeft = _scrollVerts[i].X;
            var quadRight = _scrollVerts[i + 2].X;
            var isOutside = quadRight < visibleLeft || quadLeft > visibleRight;
            // A quad that reaches beyond both edges of the label would have to be cut off twice, so it is left out.
            var isWiderThanLabel = quadLeft < visibleLeft && quadRight > visibleRight;
            if (isOutside || isWiderThanLabel) continue;
            if (quadLeft < visibleLeft)
            {
                var cut = Maths.Clamp01((visibleLeft - quadLeft) / (quadRight - quadLeft));
                AddQuad(geometry, i, textStart + alignmentOffset, quadRight + shift);
                CutLastQuad(geometry, i, cut, isCutAtLeft: true);
            }
            else if (quadRight > visibleRight)
            {
                var cut = Maths.Clamp01((visibleRight - quadLeft) / (quadRight - quadLeft));
                AddQuad(geometry, i, quadLeft + shift, textStart + mWidth + alignmentOffset);
                CutLastQuad(geometry, i, cut, isCutAtLeft: false);
            }
            else AddQuad(geometry, i, quadLeft + shift, quadRight + shift);
        }
    }

    /// <summary>
    /// Copies the quad of a letter from the stored text to the visible quads, with a new left and right edge. If only a part of the letter
    /// fits between the edges, <see cref="CutLastQuad"/> has to be called next, so that the letter is not squeezed.
    /// </summary>
    /// <param name="stored">Index of the quad's first vertex in the stored text.</param>
    void AddQuad(WidgetQuads visible, int stored, float left, float right)
    {
        for (var i = stored; i < stored + 4; i++)
        {
            // The first two vertices of a quad are on its left side, and the other two on its right side.
            var isLeftVertex = i < stored + 2;
            visible.verts.Add(_scrollVerts[i] with { X = isLeftVertex ? left : right });
            visible.uvs.Add(_scrollUvs[i]);
            visible.cols.Add(_scrollCols[i]);
        }
    }

    /// <summary>
    /// Limits the texture of the last visible quad to the part of the letter that lies within the label. <see cref="AddQuad"/> has already
    /// made the quad as narrow as this part.
    /// </summary>
    /// <param name="stored">Index of the whole letter's first vertex in the stored text.</param>
    /// <param name="cut">Where the edge of the label cuts the letter: 0 is the left side of the letter, and 1 its right side.</param>
    /// <param name="isCutAtLeft">True when the left part of the letter is cut off, and false for the right part.</param>
    void CutLastQuad(WidgetQuads visible, int stored, float cut, bool isCutAtLeft)
    {
        // The vertices of a quad are its left bottom, left top, right top and right bottom corner.
        var leftBottom = _scrollUvs[stored];
        var rightTop = _scrollUvs[stored + 2];
        var rightBottom = _scrollUvs[stored + 3];
        // Glyphs can be rotated by 90 degrees in the texture. For these, v runs along the width of the letter instead of u.
        var isUpright = MathF.Abs(leftBottom.X - rightBottom.X) > 0.00001f;
        // Move the texture coordinates of the two vertices at the cut edge.
        var first = visible.uvs.Count - 4;
        var firstCut = isCutAtLeft ? first : first + 2;
        for (var i = firstCut; i < firstCut + 2; i++)
            visible.uvs[i] = isUpright
                ? visible.uvs[i] with { X = Maths.Lerp(leftBottom.X, rightTop.X, cut) }
                : visible.uvs[i] with { Y = Maths.Lerp(leftBottom.Y, rightTop.Y, cut) };
    }

    /// <summary>Scrolls a text that does not fit, and writes its new quads to the batch without filling the label again.</summary>
    protected override void OnLateFrame()
    {
        // The minimum offset is the width of the label minus the width of the text.
        var fits = _scrollOffsetMinX > 0f;
        if (mOverflow != LabelOverflow.Scroll || fits || _scrollVerts.Count == 0) return;
        // Callbacks that change the quads after they were filled may have left the three lists with different lengths.
        if (_scrollVerts.Count != _scrollUvs.Count || _scrollVerts.Count != _scrollCols.Count) return;
        if (panel is not { } owner) return;
        UpdateScrollTextPos(geometry);
        var worldToPanel = owner.Transform.WorldToLocal;
        geometry.MoveToPanel(worldToPanel * Transform.LocalToWorld, worldToPanel, owner.writesNormals);
        if (batch is { } call) call.isDirty = true;
    }

    /// <summary>
    /// Moves the text to the left until its end is visible. After a pause the text jumps back to its beginning, and moves again after
    /// another pause.
    /// </summary>
    void MoveScroll()
    {
        // The offset is 0 at the beginning of the text, and becomes negative while the text moves to the left.
        var isEndVisible = _curScrollOffsetX < _scrollOffsetMinX;
        if (isEndVisible)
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
