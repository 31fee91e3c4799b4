using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>
/// Releases the assets of images that were destroyed before they ever became active. The engine does not call OnDestroyed on such images,
/// so they cannot release their assets themselves.
/// </summary>
public sealed class UIImageResMgr : MonoSingletonT<UIImageResMgr>
{
    readonly Dictionary<UIImage, EngineObject> sleepyImages = [];
    readonly List<UIImage> deleteObjs = new(4);

    internal void Remember(UIImage image, EngineObject asset) => sleepyImages[image] = asset;
    internal void Forget(UIImage image) => sleepyImages.Remove(image);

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
