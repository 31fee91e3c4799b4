using Trelm.Content;

namespace Trelm.UI;

/// <summary>Creates the labels, images and buttons of rich texts from templates, and keeps unused ones in pools.</summary>
public sealed class KivuGameObjectManager : SimpleSingleton<KivuGameObjectManager>, IGameObjectManager
{
    const string RESOURCE_PATH = "assets/trelm/hotfixresources/prefabs/richtext/kivu";
    const string RESOURCE_PATH_TEXT = RESOURCE_PATH + "/text", RESOURCE_PATH_BUTTON = RESOURCE_PATH + "/button";
    const string ImageTemplate = RESOURCE_PATH + "/image/default.prefab";
    const string RESOURCE_PATH_IMAGE_ATLAS = "assets/trelm/hotfixresources/textures/ui_atlas";

    /// <summary>Depth of a button's title, which places the title in front of the button's picture.</summary>
    const int TitleDepth = 10;

    /// <summary>The loaded templates of labels and of buttons, by the name of their style.</summary>
    readonly Dictionary<string, GameObject> m_styleFontMap = [], m_btnStyleMap = [];

    /// <summary>The unused labels of each style.</summary>
    readonly Dictionary<string, ObjectPool> m_textPools = [];

    /// <summary>The loaded template of images.</summary>
    GameObject? m_imagePrefab;
    ObjectPool m_imagePool = null!, m_buttonPool = null!;

    /// <summary>The inactive parent of all unused pieces. Pieces in it stay inactive until they have been moved into a text.</summary>
    Transform unusedPieces = null!;

    /// <summary>Creates the inactive parent of the unused pieces, and the pools of images and buttons.</summary>
    public override void Init()
    {
        var inactiveObject = new GameObject("Waiting");
        inactiveObject.SetActive(false);
        inactiveObject.Transform.SetParent(Transform, keepWorld: false);
        unusedPieces = inactiveObject.Transform;
        m_imagePool = CreatePool();
        m_buttonPool = CreatePool();
    }

    /// <summary>
    /// Creates the label for a text. The style is the name of the label's template, which also defines what the markup does not.
    /// </summary>
    public GameObject? CreateText(string text, string style, RichElementText element, Action? clickHandler)
    {
        var pool = GetTextPool(style);
        if (GetTemplate(m_styleFontMap, style, RESOURCE_PATH_TEXT, pool) is not { } template) return null;
        var piece = pool.Spawn(template);
        if (piece.Get<UILabel>() is not { } label || template.Get<UILabel>() is not { } original)
        {
            Log.Error("[KivuGameObjectManager]Error to get UILabel component : " + style);
            pool.Release(piece);
            return null;
        }
        // If the markup does not set a font size (-1) or a colour, use that of the template, because a reused label can have another one.
        label.fontSize = element.GetFontSize() != -1 ? element.GetFontSize() : original.fontSize;
        label.color = GetColor(element.GetColor(), original);
        label.text = KivuRichElementTextProxy.AddFormatting(element, text);
        if (clickHandler is not null) MakeClickable(label, clickHandler);
        // A reused label can still have the collider of an earlier link. Disable it if this text is no link, so that it catches no touches.
        if (piece.Get<BoxCollider>() is { } box) box.Enabled = clickHandler is not null;
        return piece;
    }

    public void DestroyText(string style, GameObject? piece)
    {
        if (piece != null) GetTextPool(style).Release(piece);
    }

    /// <summary>Creates the image widget that shows a picture within the text.</summary>
    public GameObject? CreateImage(string imageName, RichElementImage element, Action? clickHandler)
    {
        if (m_imagePrefab == null)
        {
            // If a content update has destroyed the loaded template, the unused images that were made from it are outdated, too.
            m_imagePool.Clear();
            m_imagePrefab = ResourcesUtil.LoadGameObj(ImageTemplate);
        }
        if (m_imagePrefab == null) return null;
        var piece = m_imagePool.Spawn(m_imagePrefab);
        if (piece.Get<UIImage>() is not { } image || m_imagePrefab.Get<UIImage>() is not { } original)
        {
            Log.Error("[KivuGameObjectManager]Error to get UIImage component : " + imageName);
            m_imagePool.Release(piece);
            return null;
        }
        ShowPicture(image, original, imageName, isAnimation: element is KivuRichElementAnimationImage);
        image.color = GetColor(element.GetColor(), original);
        MakeClickable(image, clickHandler);
        return piece;
    }

    public void DestroyImage(GameObject? piece) => Release(m_imagePool, piece);

    /// <summary>Creates an image with a title for a button. The markup can name the style, which is the template of the button.</summary>
    public GameObject? CreateButton(RichElementButton element, Action? clickHandler)
    {
        var style = element.GetSyntaxData().GetParam("style") ?? "default";
        if (GetTemplate(m_btnStyleMap, style, RESOURCE_PATH_BUTTON, m_buttonPool) is not { } template) return null;
        var piece = m_buttonPool.Spawn(template);
        if (piece.Get<UIImage>() is not { } image || template.Get<UIImage>() is not { } original)
        {
            Log.Error("[KivuGameObjectManager RichElementButton]Error to get UIImage component : " + element.GetImage());
            m_buttonPool.Release(piece);
            return null;
        }
        ShowPicture(image, original, element.GetImage(), isAnimation: false);
        MakeClickable(image, clickHandler);
        if (piece.GetBelow<UILabel>(includeInactive: true) is { } title)
        {
            title.text = element.GetTitle();
            title.depth = TitleDepth;
        }
        return piece;
    }

    public void DestroyButton(GameObject? piece) => Release(m_buttonPool, piece);

    /// <summary>Copies the object that the caller wants to show within the text.</summary>
    public GameObject? CreateCustom(GameObject? prototype)
    {
        if (prototype == null) return null;
        var piece = GameObject.Copy(prototype);
        piece.SetActive(true);
        return piece;
    }

    public void DestroyCustom(GameObject? piece)
    {
        if (piece == null) return;
        // The object is only destroyed at the end of the frame, so remove it from the text now.
        MoveToUnused(piece);
        Destroy(piece);
    }

    /// <summary>Unloads the templates.</summary>
    protected override void OnDestroyed()
    {
        foreach (var template in m_styleFontMap.Values.Concat(m_btnStyleMap.Values)) ResourcesUtil.UnloadObject(template);
        ResourcesUtil.UnloadObject(m_imagePrefab);
        m_imagePrefab = null;
        m_styleFontMap.Clear();
        m_btnStyleMap.Clear();
    }

    /// <summary>Returns the colour that a markup sets, or that of the template if the markup sets none.</summary>
    static Color GetColor(string text, Widget original) => text.Length > 0 ? RichTextUtil.GetColorByString(text) : original.color;

    /// <summary>
    /// Shows a picture in an image widget. The name is "atlas.picture" or "folder.atlas.picture". Without an atlas in the name, the widget
    /// shows the picture of its template.
    /// </summary>
    static void ShowPicture(UIImage image, UIImage original, string name, bool isAnimation)
    {
        image.SetSize(original.width, original.height);
        var parts = name.Split('.');
        var hasAtlas = parts.Length >= 2;
        if (!hasAtlas)
        {
            image.atlas = original.atlas;
            image.spriteName = original.spriteName;
            if (original.atlas == null) image.mainTexture = original.mainTexture;
            return;
        }
        var atlasPath = parts.Length == 3 ? $"{parts[0]}/{parts[1]}" : parts[0];
        var atlas = ResourcesUtil.LoadAtlasObj($"{RESOURCE_PATH_IMAGE_ATLAS}/{atlasPath}.prefab");
        image.atlas = atlas?.Get<PictureAtlas>();
        // The image now has its own reference on the atlas, so release the one from loading.
        ResourcesUtil.UnloadObject(atlas);
        var pictureName = parts[^1];
        image.spriteName = isAnimation ? FindFirstName(image.atlas, pictureName) : pictureName;
        // If the atlas does not have the picture, the image keeps the size of its template.
        if (image.isValid) image.MakePixelPerfect();
    }

    /// <summary>Returns the name of an animation's first frame: the first of all names in the atlas that begin with a prefix.</summary>
    static string FindFirstName(PictureAtlas? atlas, string prefix)
    {
        if (!atlas.IsAlive()) return prefix;
        string? firstName = null;
        foreach (var entry in atlas.entries)
        {
            if (!entry.name.StartsWith(prefix, StringComparison.Ordinal)) continue;
            var isFirst = firstName is null || string.CompareOrdinal(entry.name, firstName) < 0;
            if (isFirst) firstName = entry.name;
        }
        return firstName ?? prefix;
    }

    /// <summary>
    /// Makes a widget react to touches: a click calls the handler, if there is one, and dragging scrolls the scroll area that contains the
    /// text.
    /// </summary>
    static void MakeClickable(Widget widget, Action? clickHandler)
    {
        widget.AddCollider();
        widget.Object.GetOrAdd<ScrollHandle>();
        var handler = widget.Object.GetOrAdd<KivuClickHandler>();
        handler.ClearHandlers();
        if (clickHandler is not null) handler.AddHandler(clickHandler);
    }

    /// <summary>
    /// Returns the template of a style, and loads it if needed. When a content update has destroyed the loaded template, the pool's pieces
    /// are destroyed, too, because they were made from the old one.
    /// </summary>
    static GameObject? GetTemplate(Dictionary<string, GameObject> loaded, string style, string folder, ObjectPool pool)
    {
        if (loaded.TryGetValue(style, out var template))
        {
            if (template.IsAlive()) return template;
            pool.Clear();
            loaded.Remove(style);
        }
        template = ResourcesUtil.LoadGameObj($"{folder}/{style}.prefab");
        if (template.IsAlive()) loaded[style] = template;
        return template;
    }

    /// <summary>
    /// Returns a piece to its pool. The piece lets go of its atlas first, so that unused pieces do not keep atlases loaded.
    /// </summary>
    static void Release(ObjectPool pool, GameObject? piece)
    {
        if (piece == null) return;
        if (piece.Get<UIImage>() is { } image) image.atlas = null;
        pool.Release(piece);
    }

    /// <summary>Moves a piece out of its text, below the inactive parent of the unused pieces.</summary>
    void MoveToUnused(GameObject piece) => piece.Transform.SetParent(unusedPieces, keepWorld: false);

    ObjectPool GetTextPool(string style) => m_textPools.TryGetValue(style, out var pool) ? pool : m_textPools[style] = CreatePool();
    ObjectPool CreatePool() => new(static piece => piece.SetActive(true), MoveToUnused);
}
