using Trelm.Hexagons;

namespace Trelm.Battle;

/// <summary>Shows or hides each of its models depending on the height of the main camera.</summary>
public sealed class DisplayModelLODCtrl : UpdatableT<DisplayModelLODCtrl, EnumOnlyUpdate>
{
    public List<LODModel> models = [];

    /// <summary>Shows the models whose range contains the current camera height, and hides the others.</summary>
    public override void Tick()
    {
        if (Camera.Main is not { } camera) return;
        var height = camera.Transform.Position.Y;
        foreach (var model in models)
        {
            var isInside = height >= model.displayRange.X && height <= model.displayRange.Y;
            if (isInside == model.visible) continue;
            model.visible = isInside;
            model.obj?.SetActive(isInside);
        }
    }

    protected override void OnStarted()
    {
        foreach (var model in models) model.obj?.SetActive(false);
    }
}
