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

    /// <summary>
    /// How the centre is drawn. Only a picture whose <see cref="type"/> is Advanced can repeat it. In one of the type Sliced, the centre is
    /// stretched unless it is invisible.
    /// </summary>
    public PatchFill centerPatch = PatchFill.Sliced;

    /// <summary>How the patches between the corners are drawn. Only the type Advanced uses these settings.</summary>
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
    /// <summary>
    /// True when the colours of the texture are already multiplied with their alpha. The vertex colours then have to be, too.
    /// </summary>
    public virtual bool premultipliedAlpha => false;

    protected bool flipsX => mFlip is PictureFlip.Horizontally or PictureFlip.Both;
    protected bool flipsY => mFlip is PictureFlip.Vertically or PictureFlip.Both;

    /// <summary>Returns the atlas picture that is shown, or null for a texture without an atlas.</summary>
    public virtual AtlasEntry? GetAtlasSprite() => null;

    [Exposed] public override Vector4 border
    {
        get
        {
            if (GetAtlasSprite() is not { } sprite) return mSpriteBorder;
            return new(sprite.borderLeft, sprite.borderBottom, sprite.borderRight, sprite.borderTop);
        }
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

    /// <summary>True when the picture is drawn in nine patches, so that its borders keep their size.</summary>
    bool isPatched => mType is PictureFill.Sliced or PictureFill.Advanced;

    [Exposed] public override int minWidth =>
        isPatched ? MinSize(border.X + border.Z, padding.X + padding.Z, base.minWidth) : base.minWidth;

    [Exposed] public override int minHeight =>
        isPatched ? MinSize(border.Y + border.W, padding.Y + padding.W, base.minHeight) : base.minHeight;

    [Exposed] public override Vector4 drawingDimensions
    {
        get
        {
            var rect = localRect;
            var area = new Vector4(rect.X, rect.Y, rect.Right, rect.Top);
            var borders = border;
            if (mType != PictureFill.Tiled) area = WithoutPadding(area, hasBorders: borders != Vector4.Zero);
            // Opposite borders keep their size, so even the smallest drawn part is as wide and high as both of them together.
            borders *= pixelSize;
            var bordersWidth = borders.X + borders.Z;
            var bordersHeight = borders.Y + borders.W;
            return new(
                Maths.Lerp(area.X, area.Z - bordersWidth, mDrawnPart.X), Maths.Lerp(area.Y, area.W - bordersHeight, mDrawnPart.Y),
                Maths.Lerp(area.X + bordersWidth, area.Z, mDrawnPart.Z), Maths.Lerp(area.Y + bordersHeight, area.W, mDrawnPart.W));
        }
    }

    /// <summary>Moves the widget to whole UI units and gives it the original size of the picture, rounded up to even numbers.</summary>
    [Exposed] public override void MakePixelPerfect()
    {
        base.MakePixelPerfect();
        // Tiled pictures, and those whose borders keep their width, look right at any size.
        if (mType == PictureFill.Tiled || !mainTexture.IsAlive()) return;
        if (isPatched && border != Vector4.Zero) return;
        var size = sourceSize;
        if (GetAtlasSprite() is not null)
        {
            // The original picture included the transparent pixels that were cut off when it was packed into the atlas.
            var empty = padding;
            size = new(MathF.Round(pixelSize * (size.X + empty.X + empty.Z)), MathF.Round(pixelSize * (size.Y + empty.Y + empty.W)));
        }
        var fullWidth = (int)size.X;
        var fullHeight = (int)size.Y;
        SetSize(fullWidth + (fullWidth & 1), fullHeight + (fullHeight & 1));
    }

    /// <summary>Appends the quads of the picture, after converting its part of the texture from pixels to texture coordinates.</summary>
    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (mainTexture is not { } texture || !texture.IsAlive()) return;
        var isAtlasPicture = GetAtlasSprite() is not null;
        // In texture pixels: the whole picture, and the part within its borders.
        var outer = uvRect;
        var borders = border;
        // The y of an atlas picture counts from the top, so there its upper border comes first.
        var firstBorder = isAtlasPicture ? borders.W : borders.Y;
        var inner = new Rect(
            outer.X + borders.X, outer.Y + firstBorder, outer.Width - borders.X - borders.Z, outer.Height - borders.Y - borders.W);
        var first = verts.Count;
        Fill(verts, uvs, cols, ToTextureCoordinates(outer), ToTextureCoordinates(inner));
        onFilled?.Invoke(this, first, verts, uvs, cols);

        Rect ToTextureCoordinates(Rect pixels)
        {
            // Texture coordinates are fractions of the texture, from 0 to 1.
            var left = pixels.X / texture.Width;
            var bottom = pixels.Y / texture.Height;
            var width = pixels.Width / texture.Width;
            var height = pixels.Height / texture.Height;
            // The y of an atlas picture counts from the top, but texture coordinates count from the bottom.
            if (isAtlasPicture) bottom = 1f - bottom - height;
            return new(left, bottom, width, height);
        }
    }

    /// <summary>Original size of the picture in pixels, or zero if there is none.</summary>
    Vector2 sourceSize
    {
        get
        {
            if (GetAtlasSprite() is { } sprite) return new(sprite.width, sprite.height);
            return mainTexture is { } texture && texture.IsAlive() ? new(texture.Width, texture.Height) : Vector2.Zero;
        }
    }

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
            // Both types divide the picture into nine patches. Only Advanced uses the setting of each patch, such as leftPatch.
            case PictureFill.Sliced: FillPatches(quads, outer, inner, usesPatchSettings: false); break;
            case PictureFill.Advanced:
            default: FillPatches(quads, outer, inner, usesPatchSettings: true); break;
        }
    }

    /// <summary>
    /// Returns the minimum width or height of a picture that is drawn in patches: room for two opposite borders and for the transparent
    /// pixels that were cut off on these sides. The result is even.
    /// </summary>
    int MinSize(float borders, float paddings, int minimum)
    {
        var size = (int)MathF.Round(borders * pixelSize) + (int)MathF.Round(paddings * pixelSize);
        var evenSize = size + (size & 1);
        return Math.Max(evenSize, minimum);
    }

    /// <summary>Reduces an area by the padding, which is the transparent edge that was cut off from the atlas picture.</summary>
    /// <remarks>
    /// Normally, the padding is stretched like the picture. Example: the picture is 8 pixels wide, and 2 transparent pixels were cut off at
    /// its left side. If the widget is 20 units wide, the padding takes 4 of them. Where borders keep their width, the padding does, too.
    /// </remarks>
    /// <param name="area">The left, bottom, right and top edge of the area.</param>
    Vector4 WithoutPadding(Vector4 area, bool hasBorders)
    {
        var source = sourceSize;
        if (source == Vector2.Zero) return area;

        // Width of the padding at each side: left, bottom, right, top.
        var empty = padding;
        // Convert the padding from pixels to UI units. A simple picture does not need this, because scaleX and scaleY convert it below.
        if (mType != PictureFill.Simple && pixelSize != 1f)
            empty = new(
                MathF.Round(empty.X * pixelSize), MathF.Round(empty.Y * pixelSize),
                MathF.Round(empty.Z * pixelSize), MathF.Round(empty.W * pixelSize));
        // The size of the picture is in pixels, but the padding may be in UI units now. In that case, these sums are only approximate.
        var fullWidth = (int)(source.X + empty.X + empty.Z);
        var fullHeight = (int)(source.Y + empty.Y + empty.W);
        var scaleX = 1f;
        var scaleY = 1f;
        var isStretched = !isPatched || !hasBorders;
        if (isStretched && fullWidth > 0 && fullHeight > 0)
        {
            // MakePixelPerfect rounds odd sizes up to even ones. The additional pixel is empty, so add it to the padding. Leave out a size
            // of 1, because one pixel of padding would then be as large as the whole widget.
            if (fullHeight > 1) empty.W += fullHeight & 1;
            if (fullWidth > 1) empty.Z += fullWidth & 1;
            scaleX = (float)mWidth / fullWidth;
            scaleY = (float)mHeight / fullHeight;
        }
        var (left, right) = flipsX ? (empty.Z, empty.X) : (empty.X, empty.Z);
        var (bottom, top) = flipsY ? (empty.W, empty.Y) : (empty.Y, empty.W);
        return new(area.X + left * scaleX, area.Y + bottom * scaleY, area.Z - right * scaleX, area.W - top * scaleY);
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

    /// <summary>Adds only the part of the picture that the fill amount shows.</summary>
    void FillPartly(in Quads quads, Vector4 uv)
    {
        if (mFillAmount < 0.001f) return;
        if (mFillAmount > 0.999f)
        {
            quads.Add(quads.Area, uv);
            return;
        }
        // Start and end of the filled part, as fractions of the width or height.
        var start = mInvert ? 1f - mFillAmount : 0f;
        var end = mInvert ? 1f : mFillAmount;
        switch (mFillDirection)
        {
            case FillShape.Horizontal: quads.AddPart(start, 0f, end, 1f, uv); break;
            case FillShape.Vertical: quads.AddPart(0f, start, 1f, end, uv); break;
            default:
                // Fill a circle in four quarters. Each of them is full before the next one begins.
                for (var quarter = 0; quarter < 4; quarter++)
                    quads.AddSector(quarter, Maths.Clamp01(mFillAmount * 4f - quarter), counterClockwise: mInvert, uv);
                break;
        }
    }

    /// <summary>Repeats a part of the texture until it covers an area. Both are given as left, bottom, right and top.</summary>
    void FillTiles(in Quads quads, Vector4 area, Vector4 uv)
    {
        if (mainTexture is not { } texture || !texture.IsAlive()) return;
        var tileWidth = MathF.Abs(uv.Z - uv.X) * texture.Width * pixelSize;
        var tileHeight = MathF.Abs(uv.W - uv.Y) * texture.Height * pixelSize;
        // Tiles without a size would never cover the area.
        if (tileWidth < 1f || tileHeight < 1f) return;
        var tileCount = (area.Z - area.X) / tileWidth * ((area.W - area.Y) / tileHeight);
        // Above this limit, a size must be wrong. Draw nothing, because the tiles would take too much time and memory.
        if (tileCount > MostTiles) return;
        for (var y = area.Y; y < area.W; y += tileHeight)
        {
            // The last tile of a row or column is cut off at the edge of the area.
            var shownHeight = MathF.Min(1f, (area.W - y) / tileHeight);
            for (var x = area.X; x < area.Z; x += tileWidth)
            {
                var shownWidth = MathF.Min(1f, (area.Z - x) / tileWidth);
                var place = new Vector4(x, y, x + tileWidth * shownWidth, y + tileHeight * shownHeight);
                var shownUv = new Vector4(uv.X, uv.Y, uv.X + (uv.Z - uv.X) * shownWidth, uv.Y + (uv.W - uv.Y) * shownHeight);
                quads.Add(place, shownUv);
            }
        }
    }

    /// <summary>Divides the picture into three columns and three rows of patches, so that the borders keep their width.</summary>
    /// <param name="usesPatchSettings">
    /// True to stretch, repeat or leave out each side and the centre, as the settings say. If false, all patches are stretched, and only
    /// the centre can be left out.
    /// </param>
    void FillPatches(in Quads quads, Rect outer, Rect inner, bool usesPatchSettings)
    {
        var borders = border * pixelSize;
        var area = quads.Area;
        var outerUv = Flipped(outer);
        var innerUv = Flipped(inner);
        // Without borders, the centre covers the whole picture.
        if (borders == Vector4.Zero)
        {
            quads.Add(area, outerUv);
            return;
        }
        var (left, right) = flipsX ? (borders.Z, borders.X) : (borders.X, borders.Z);
        var (bottom, top) = flipsY ? (borders.W, borders.Y) : (borders.Y, borders.W);
        // The four lines in each direction that bound the patches, as positions in the widget (x, y) and in the texture (u, v).
        ReadOnlySpan<float> x = [area.X, area.X + left, area.Z - right, area.Z];
        ReadOnlySpan<float> y = [area.Y, area.Y + bottom, area.W - top, area.W];
        ReadOnlySpan<float> u = [outerUv.X, innerUv.X, innerUv.Z, outerUv.Z];
        ReadOnlySpan<float> v = [outerUv.Y, innerUv.Y, innerUv.W, outerUv.W];
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var patch = PatchAt(column, row, usesPatchSettings);
                var isEmpty = x[column + 1] <= x[column] || y[row + 1] <= y[row];
                if (patch == PatchFill.Invisible || isEmpty) continue;
                var place = new Vector4(x[column], y[row], x[column + 1], y[row + 1]);
                var uv = new Vector4(u[column], v[row], u[column + 1], v[row + 1]);
                if (patch == PatchFill.Tiled) FillTiles(quads, place, uv);
                else quads.Add(place, uv);
            }
        }
    }

    /// <summary>
    /// Returns how the patch in a column and row (0 to 2, counted from the bottom left) is drawn. Corners are always stretched.
    /// </summary>
    PatchFill PatchAt(int column, int row, bool usesPatchSettings) => (column, row) switch
    {
        (1, 1) => usesPatchSettings || centerPatch == PatchFill.Invisible ? centerPatch : PatchFill.Sliced,
        _ when !usesPatchSettings => PatchFill.Sliced,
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
        readonly Color bottomColor, topColor;

        /// <summary>The area that the whole picture covers: left, bottom, right, top.</summary>
        public readonly Vector4 Area;

        /// <summary>
        /// Prepares the lists for the quads of a picture, and computes the colours at the lower and the upper edge of the picture.
        /// </summary>
        /// <param name="area">The area that the whole picture covers: left, bottom, right, top.</param>
        public Quads(Picture picture, List<Vector3> verts, List<Vector2> uvs, List<Color> cols, Vector4 area)
        {
            this.verts = verts;
            this.uvs = uvs;
            this.cols = cols;
            Area = area;
            var color = picture.mColor with { A = picture.GetShownAlpha() };
            bottomColor = Premultiplied(picture.mApplyGradient ? color * picture.mGradientBottom : color);
            topColor = Premultiplied(picture.mApplyGradient ? color * picture.mGradientTop : color);

            Color Premultiplied(Color color) =>
                picture.premultipliedAlpha ? new(color.R * color.A, color.G * color.A, color.B * color.A, color.A) : color;
        }

        /// <summary>Adds a quad. Its place and its part of the texture are given by their left, bottom, right and top edge.</summary>
        public void Add(Vector4 place, Vector4 uv)
        {
            AddVertex(place.X, place.Y, uv.X, uv.Y);
            AddVertex(place.X, place.W, uv.X, uv.W);
            AddVertex(place.Z, place.W, uv.Z, uv.W);
            AddVertex(place.Z, place.Y, uv.Z, uv.Y);
        }

        /// <summary>Adds a part of the picture. Its edges are fractions of the whole area, from 0 to 1.</summary>
        public void AddPart(float left, float bottom, float right, float top, Vector4 uv)
        {
            AddVertexAt(left, bottom, uv);
            AddVertexAt(left, top, uv);
            AddVertexAt(right, top, uv);
            AddVertexAt(right, bottom, uv);
        }

        /// <summary>
        /// Adds one quarter of a circular fill, which uncovers the picture like the hand of a clock. The amount, 0 to 1, says how far the
        /// hand has moved through this quarter. The first quarter starts at the top, and the others follow in the direction of the fill.
        /// </summary>
        public void AddSector(int quarter, float amount, bool counterClockwise, Vector4 uv)
        {
            if (amount <= 0f) return;
            // Here, the hand of the clock turns from the x axis to the y axis. The centre of the picture is (0, 0), and the corner of this
            // quarter is (1, 1).
            var angle = amount * MathF.PI / 2f;
            var hasPassedCorner = amount >= 0.5f;
            // The point at which the hand meets the edge of the picture.
            var handEnd = hasPassedCorner
                ? new Vector2(amount < 1f ? 1f / MathF.Tan(angle) : 0f, 1f)
                : new Vector2(1f, MathF.Tan(angle));
            // Before the hand reaches the corner, the shape is a triangle. A quad needs four points, so the triangle repeats its last one.
            var corner = hasPassedCorner ? Vector2.One : handEnd;
            ReadOnlySpan<Vector2> points = [Vector2.Zero, Vector2.UnitX, corner, handEnd];
            foreach (var point in points)
            {
                // Swap or mirror the axes, so that the first quarter starts at the top, and each other one where the previous one ends.
                var (x, y) = quarter switch
                {
                    0 => (point.Y, point.X),
                    1 => (point.X, -point.Y),
                    2 => (-point.Y, -point.X),
                    _ => (-point.X, point.Y),
                };
                if (counterClockwise) x = -x;
                AddVertexAt(0.5f + x * 0.5f, 0.5f + y * 0.5f, uv);
            }
        }

        /// <summary>Adds the vertex at a position that is given as a fraction of the whole area.</summary>
        void AddVertexAt(float x, float y, Vector4 uv) => AddVertex(
            Maths.LerpUnclamped(Area.X, Area.Z, x), Maths.LerpUnclamped(Area.Y, Area.W, y),
            Maths.LerpUnclamped(uv.X, uv.Z, x), Maths.LerpUnclamped(uv.Y, uv.W, y));

        void AddVertex(float x, float y, float u, float v)
        {
            verts.Add(new(x, y, 0f));
            uvs.Add(new(u, v));
            cols.Add(Color.Lerp(bottomColor, topColor, Maths.InverseLerp(Area.Y, Area.W, y)));
        }
    }
}
