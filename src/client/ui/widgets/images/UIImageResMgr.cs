using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>
/// Releases the assets of images that were destroyed before they ever became active. The engine does not call OnDestroyed on such images,
/// so they cannot release their assets themselves.
/// </summary>
public sealed class UIImageResMgr : MonoSingletonT<UIImageResMgr>
{
    /// <summary>The images that have never been active, with the asset on which each of them holds a reference.</summary>
    readonly Dictionary<UIImage, EngineObject> sleepyImages = [];
    readonly List<UIImage> deleteObjs = new(4);

    /// <summary>Starts watching an image. If the image is destroyed, the reference on its asset is released.</summary>
    internal void Watch(UIImage image, EngineObject asset) => sleepyImages[image] = asset;

    /// <summary>Stops watching an image. The image has released the reference on its asset, or will do so itself.</summary>
    internal void StopWatching(UIImage image) => sleepyImages.Remove(image);

    /// <summary>Releases the assets of watched images that were destroyed before they had ever been active.</summary>
    protected override void OnFrame()
    {
        deleteObjs.Clear();
        foreach (var image in sleepyImages.Keys)
            if (!image.IsAlive()) deleteObjs.Add(image);
        foreach (var image in deleteObjs)
        {
            sleepyImages.Remove(image, out var asset);
            if (!asset.IsAlive()) continue;
            Log.Info("UnRef From UIImage: " + asset.Name);
            ResourcesMgr.Instance.Unload(asset);
        }
    }
}
