using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// A slot for a <see cref="GalleryToken"/>. The slot takes the token that is dropped on it, and is highlighted while one is dragged over
/// it.
/// </summary>
sealed class GallerySlot : Component
{
    static readonly Color highlightColor = new(0.85f, 0.7f, 0.42f);

    Color normalColor;

    protected override void OnStarted() => normalColor = Get<Widget>()!.color;

    void OnDragOver(GameObject dragged) => Get<Widget>()!.color = highlightColor;
    void OnDragOut(GameObject dragged) => Get<Widget>()!.color = normalColor;

    void OnDrop(GameObject dropped)
    {
        Get<Widget>()!.color = normalColor;
        dropped.Get<GalleryToken>()?.MoveTo(Transform.LocalPosition);
    }
}
