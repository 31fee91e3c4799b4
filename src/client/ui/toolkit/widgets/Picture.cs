namespace Trelm.UI;

/// <summary>Base class of widgets that draw a texture: stretched, in nine patches, tiled or partly filled.</summary>
public abstract class Picture : Widget
{
    /// <summary>Maximum number of tiles. More than this means that a size is wrong, and nothing is drawn.</summary>
    const int MostTiles = 4096;

    [Serialised("type")] protected PictureFill mType;
    [Serialised("flip")] protected PictureFlip mFlip;
    [Serialised("fillDirection")] protected FillShape mFillDirection;
    [Serialised("fillAmount")] protected float mFillAmount = 1f;
    [Serialised("invert")] protected bool mInvert;
    [Serialised("applyGradient")] protected bool mApplyGradient;
    [Serialised("gradientTop")] protected Color mGradientTop = Color.White;
    [Serialised("gradientBottom")] protected Color mGradientBottom = new(0.7f, 0.7f, 0.7f);

    /// <summary>Border for a texture without an atlas picture: left, bottom, right, top.</summary>
    [Serialised("border")] protected Vector4 mSpriteBorder;

    public PatchFill centerPatch = PatchFill.Sliced;
    public PatchFill leftPatch = PatchFill.Sliced, rightPatch = PatchFill.Sliced;
    public PatchFill bottomPatch = PatchFill.Sliced, topPatch = PatchFill.Sliced;

    public virtual PictureFill type { get => mType; set => Change(ref mType, value); }
    public PictureFlip flip { get => mFlip; set => Change(ref mFlip, value); }
    public FillShape fillDirection { get => mFillDirection; set => Change(ref mFillDirection, value); }
    [Exposed] public float fillAmount { get => mFillAmount; set => Change(ref mFillAmount, Maths.Clamp01(value)); }
    public bool invert { get => mInvert; set => Change(ref mInvert, value); }
    [Exposed] public bool applyGradient { get => mApplyGradient; set => Change(ref mApplyGradient, value); }

    [Exposed] public Color gradientTop
    {
        get => mGradientTop;
        set => ChangeGradient(ref mGradientTop, value);
    }

    [Exposed] public Color gradientBottom
    {
        get => mGradientBottom;
        set => ChangeGradient(ref mGradientBottom, value);
    }

    /// <summary>Size of one texture pixel in UI units.</summary>
    public virtual float pixelSize => 1f;
    public virtual bool premultipliedAlpha => false;

    protected bool flipsX => mFlip is PictureFlip.Horizontally or PictureFlip.Both;
    protected bool flipsY => mFlip is PictureFlip.Vertically or PictureFlip.Both;

    /// <summary>Returns the atlas picture that is shown, or null for a texture without an atlas.</summary>
    public virtual AtlasEntry? GetAtlasSprite() => null;

    [Exposed] public override Vector4 border
    {
        get => GetAtlasSprite() is { } sprite ? new(sprite.borderLeft, sprite.borderBottom, sprite.borderRight, sprite.borderTop) : mSpriteBorder;
        set => mSpriteBorder = value;
    }

    /// <summary>Transparent pixels that were cut off around the atlas picture: left, bottom, right, top.</summary>
    [Exposed] public Vector4 padding =>
        GetAtlasSprite() is { } sprite ? new(sprite.paddingLeft, sprite.paddingBottom, sprite.paddingRight, sprite.paddingTop) : default;

    /// <summary>The shown part of the texture in pixels. For an atlas picture y counts from the top, otherwise from the bottom.</summary>
    [Exposed] public virtual Rect uvRect
    {
        get
        {
            if (GetAtlasSprite() is { } sprite) return new(sprite.x, sprite.y, sprite.width, sprite.height);
            return mainTexture is { } texture && texture.IsAlive() ? new(0f, 0f, texture.Width, texture.Height) : new(0f, 0f, 1f, 1f);
        }
    }

    bool isPatched => mType is PictureFill.Sliced or PictureFill.Advanced;

    [Exposed] public override int minWidth => isPatched ? LeastSize(border.X + border.Z, padding.X + padding.Z, base.minWidth) : base.minWidth;
    [Exposed] public override int minHeight => isPatched ? LeastSize(border.Y + border.W, padding.Y + padding.W, base.minHeight) : base.minHeight;

    [Exposed] public override Vector4 drawingDimensions
    {
        get
        {
            var place = localRect;
            float x0 = place.X, y0 = place.Y, x1 = place.Right, y1 = place.Top;
            var edge = border;
            if (mType != PictureFill.Tiled && sourceSize is var source && source != Vector2.Zero)
            {
                // The components are left, bottom, right and top.
                var empty = padding;
                if (mType != PictureFill.Simple && pixelSize != 1f)
                    empty = new(MathF.Round(empty.X * pixelSize), MathF.Round(empty.Y * pixelSize), MathF.Round(empty.Z * pixelSize), MathF.Round(empty.W * pixelSize));
                int fullWidth = (int)(source.X + empty.X + empty.Z), fullHeight = (int)(source.Y + empty.Y + empty.W);
                float unitX = 1f, unitY = 1f;
                if (fullWidth > 0 && fullHeight > 0 && !(isPatched && edge != Vector4.Zero))
                {
                    // Add one empty pixel to an odd size to make it even.
                    // A size of 1 stays, because the empty pixel would hide the whole picture.
                    if (fullHeight > 1) empty.W += fullHeight & 1;
                    if (fullWidth > 1) empty.Z += fullWidth & 1;
                    unitX = (float)mWidth / fullWidth;
                    unitY = (float)mHeight / fullHeight;
                }
                x0 += (flipsX ? empty.Z : empty.X) * unitX;
                x1 -= (flipsX ? empty.X : empty.Z) * unitX;
                y0 += (flipsY ? empty.W : empty.Y) * unitY;
                y1 -= (flipsY ? empty.Y : empty.W) * unitY;
            }
            edge *= pixelSize;
            float fixedWidth = edge.X + edge.Z, fixedHeight = edge.Y + edge.W;
            return new(
                Maths.Lerp(x0, x1 - fixedWidth, mDrawnPart.X), Maths.Lerp(y0, y1 - fixedHeight, mDrawnPart.Y),
                Maths.Lerp(x0 + fixedWidth, x1, mDrawnPart.Z), Maths.Lerp(y0 + fixedHeight, y1, mDrawnPart.W));
        }
    }

    /// <summary>Moves the widget to whole UI units and gives it the original size of the picture, rounded up to even numbers.</summary>
    [Exposed] public override void MakePixelPerfect()
    {
        base.MakePixelPerfect();
        if (mType == PictureFill.Tiled || !mainTexture.IsAlive() || isPatched && border != Vector4.Zero) return;
        var size = sourceSize;
        if (GetAtlasSprite() is not null)
        {
            var empty = padding;
            size = new(MathF.Round(pixelSize * (size.X + empty.X + empty.Z)), MathF.Round(pixelSize * (size.Y + empty.Y + empty.W)));
        }
        SetSize((int)size.X + ((int)size.X & 1), (int)size.Y + ((int)size.Y & 1));
    }

    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (mainTexture is not { } texture || !texture.IsAlive()) return;
        var sprite = GetAtlasSprite();
        var outer = uvRect;
        var edge = border;
        Rect inner = new(outer.X + edge.X, outer.Y + (sprite is null ? edge.Y : edge.W), outer.Width - edge.X - edge.Z, outer.Height - edge.Y - edge.W);
        var first = verts.Count;
        Fill(verts, uvs, cols, Share(outer), Share(inner));
        onFilled?.Invoke(this, first, verts, uvs, cols);

        Rect Share(Rect pixels)
        {
            float bottom = pixels.Y / texture.Height, height = pixels.Height / texture.Height;
            // The y of an atlas picture counts from the top, but texture coordinates count from the bottom.
            return new(pixels.X / texture.Width, sprite is null ? bottom : 1f - bottom - height, pixels.Width / texture.Width, height);
        }
    }

    /// <summary>Original size of the picture in pixels, or zero if there is none.</summary>
    Vector2 sourceSize => GetAtlasSprite() is { } sprite ? new(sprite.width, sprite.height)
        : mainTexture is { } texture && texture.IsAlive() ? new(texture.Width, texture.Height) : Vector2.Zero;

    /// <summary>Sets a field, and has the quads filled again if the value is a new one.</summary>
    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        FillAgain();
    }

    /// <summary>
    /// Appends the quads of the picture.
    /// Both rectangles are texture coordinates: outer is the whole picture, and inner the part within its borders.
    /// </summary>
    protected void Fill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols, Rect outer, Rect inner)
    {
        var quads = new Quads(this, verts, uvs, cols, drawingDimensions);
        switch (mType)
        {
            case PictureFill.Simple: quads.Add(quads.Area, Flipped(outer)); break;
            case PictureFill.Filled: FillPartly(quads, Flipped(outer)); break;
            case PictureFill.Tiled: FillTiles(quads, quads.Area, Flipped(inner)); break;
            case PictureFill.Sliced: FillPatches(quads, outer, inner, advanced: false); break;
            default: FillPatches(quads, outer, inner, advanced: true); break;
        }
    }

    int LeastSize(float borders, float paddings, int least)
    {
        var size = (int)MathF.Round(borders * pixelSize) + (int)MathF.Round(paddings * pixelSize);
        return Math.Max((size & 1) == 1 ? size + 1 : size, least);
    }

    void ChangeGradient(ref Color field, Color value)
    {
        if (field == value) return;
        field = value;
        if (mApplyGradient) FillAgain();
    }

    /// <summary>
    /// Returns the left, bottom, right and top edge of a texture part. Opposite edges are swapped if the picture is mirrored.
    /// </summary>
    Vector4 Flipped(Rect uv)
    {
        var (left, right) = flipsX ? (uv.Right, uv.X) : (uv.X, uv.Right);
        var (bottom, top) = flipsY ? (uv.Top, uv.Y) : (uv.Y, uv.Top);
        return new(left, bottom, right, top);
    }

    void FillPartly(in Quads quads, Vector4 uv)
    {
        if (mFillAmount < 0.001f) return;
        var area = quads.Area;
        if (mFillAmount > 0.999f) quads.Add(area, uv);
        else if (mFillDirection == FillShape.Horizontal) quads.Share(mInvert ? 1f - mFillAmount : 0f, 0f, mInvert ? 1f : mFillAmount, 1f, uv);
        else if (mFillDirection == FillShape.Vertical) quads.Share(0f, mInvert ? 1f - mFillAmount : 0f, 1f, mInvert ? 1f : mFillAmount, uv);
        else
        {
            for (var quarter = 0; quarter < 4; quarter++)
                quads.AddSector(quarter, Maths.Clamp01(mFillAmount * 4f - quarter), mInvert, uv);
        }
    }

    void FillTiles(in Quads quads, Vector4 area, Vector4 uv)
    {
        if (mainTexture is not { } texture || !texture.IsAlive()) return;
        float tileWidth = MathF.Abs(uv.Z - uv.X) * texture.Width * pixelSize, tileHeight = MathF.Abs(uv.W - uv.Y) * texture.Height * pixelSize;
        if (tileWidth < 1f || tileHeight < 1f) return;
        if ((area.Z - area.X) / tileWidth * ((area.W - area.Y) / tileHeight) > MostTiles) return;
        for (var y = area.Y; y < area.W; y += tileHeight)
        {
            var shareY = MathF.Min(1f, (area.W - y) / tileHeight);
            for (var x = area.X; x < area.Z; x += tileWidth)
            {
                var shareX = MathF.Min(1f, (area.Z - x) / tileWidth);
                quads.Add(new(x, y, x + tileWidth * shareX, y + tileHeight * shareY),
                    new(uv.X, uv.Y, uv.X + (uv.Z - uv.X) * shareX, uv.Y + (uv.W - uv.Y) * shareY));
            }
        }
    }

    void FillPatches(in Quads quads, Rect outer, Rect inner, bool advanced)
    {
        var edge = border * pixelSize;
        Vector4 outside = Flipped(outer), inside = Flipped(inner), area = quads.Area;
        if (edge == Vector4.Zero)
        {
            quads.Add(area, outside);
            return;
        }
        var (left, right) = flipsX ? (edge.Z, edge.X) : (edge.X, edge.Z);
        var (bottom, top) = flipsY ? (edge.W, edge.Y) : (edge.Y, edge.W);
        ReadOnlySpan<float> x = [area.X, area.X + left, area.Z - right, area.Z], y = [area.Y, area.Y + bottom, area.W - top, area.W];
        ReadOnlySpan<float> u = [outside.X, inside.X, inside.Z, outside.Z], v = [outside.Y, inside.Y, inside.W, outside.W];
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var patch = PatchAt(column, row, advanced);
                if (patch == PatchFill.Invisible || x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
                Vector4 place = new(x[column], y[row], x[column + 1], y[row + 1]), part = new(u[column], v[row], u[column + 1], v[row + 1]);
                if (patch == PatchFill.Tiled) FillTiles(quads, place, part);
                else quads.Add(place, part);
            }
        }
    }

    PatchFill PatchAt(int column, int row, bool advanced) => (column, row) switch
    {
        (1, 1) => advanced || centerPatch == PatchFill.Invisible ? centerPatch : PatchFill.Sliced,
        _ when !advanced => PatchFill.Sliced,
        (0, 1) => leftPatch,
        (2, 1) => rightPatch,
        (1, 0) => bottomPatch,
        (1, 2) => topPatch,
        _ => PatchFill.Sliced,
    };

    /// <summary>Appends quads to the three vertex lists. The colour of a vertex depends on its height, because of the gradient.</summary>
    readonly ref struct Quads
    {
        readonly List<Vector3> verts;
        readonly List<Vector2> uvs;
        readonly List<Color> cols;
        readonly Color bottom, top;

        /// <summary>The area that the whole picture covers: left, bottom, right, top.</summary>
        public readonly Vector4 Area;

        public Quads(Picture sprite, List<Vector3> verts, List<Vector2> uvs, List<Color> cols, Vector4 area)
        {
            (this.verts, this.uvs, this.cols, Area) = (verts, uvs, cols, area);
            var color = sprite.mColor with { A = sprite.GetShownAlpha() };
            bottom = Shade(sprite.mApplyGradient ? color * sprite.mGradientBottom : color);
            top = Shade(sprite.mApplyGradient ? color * sprite.mGradientTop : color);

            Color Shade(Color shade) => sprite.premultipliedAlpha ? new(shade.R * shade.A, shade.G * shade.A, shade.B * shade.A, shade.A) : shade;
        }

        public void Add(Vector4 place, Vector4 uv)
        {
            Vertex(place.X, place.Y, uv.X, uv.Y);
            Vertex(place.X, place.W, uv.X, uv.W);
            Vertex(place.Z, place.W, uv.Z, uv.W);
            Vertex(place.Z, place.Y, uv.Z, uv.Y);
        }

        /// <summary>Adds a part of the picture. Its edges are fractions of the whole area, from 0 to 1.</summary>
        public void Share(float left, float bottom, float right, float top, Vector4 uv)
        {
            At(left, bottom, uv);
            At(left, top, uv);
            At(right, top, uv);
            At(right, bottom, uv);
        }

        /// <summary>
        /// Adds one quarter of a circular fill, up to the given amount (0 to 1).
        /// The first quarter starts at the top, and the others follow in the direction of the fill.
        /// </summary>
        public void AddSector(int quarter, float amount, bool counterClockwise, Vector4 uv)
        {
            if (amount <= 0f) return;
            var angle = amount * MathF.PI / 2f;
            // The filled shape is a triangle until it reaches the corner, and then a quad.
            // A triangle repeats one point, so that it has four, too.
            var first = amount < 0.5f ? new Vector2(1f, MathF.Tan(angle)) : Vector2.One;
            var last = amount < 0.5f ? first : new Vector2(amount < 1f ? 1f / MathF.Tan(angle) : 0f, 1f);
            ReadOnlySpan<Vector2> sweep = [Vector2.Zero, new(1f, 0f), first, last];
            foreach (var point in sweep)
            {
                // The x of a point runs along the starting edge of the quarter, and y away from it.
                // Rotate the point to where this quarter lies.
                var (x, y) = quarter switch
                {
                    0 => (point.Y, point.X),
                    1 => (point.X, -point.Y),
                    2 => (-point.Y, -point.X),
                    _ => (-point.X, point.Y),
                };
                At(0.5f + (counterClockwise ? -x : x) * 0.5f, 0.5f + y * 0.5f, uv);
            }
        }

        void At(float x, float y, Vector4 uv) => Vertex(
            Maths.LerpUnclamped(Area.X, Area.Z, x), Maths.LerpUnclamped(Area.Y, Area.W, y),
            Maths.LerpUnclamped(uv.X, uv.Z, x), Maths.LerpUnclamped(uv.Y, uv.W, y));

        void Vertex(float x, float y, float u, float v)
        {
            verts.Add(new(x, y, 0f));
            uvs.Add(new(u, v));
            cols.Add(Color.Lerp(bottom, top, Maths.InverseLerp(Area.Y, Area.W, y)));
        }
    }
}
