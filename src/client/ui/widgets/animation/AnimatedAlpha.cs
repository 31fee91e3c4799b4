using Trelm.UI.Kivu;

namespace Trelm.UI;

/// <summary>Copies <see cref="alpha"/>, which animation clips change, to the widget and the panel of its object in every frame.</summary>
public sealed class AnimatedAlpha : UpdatableT<AnimatedAlpha, EnumOnlyLateUpdate>
{
    public float alpha = 1f;

    Widget? mWidget;
    WidgetPanel? mPanel;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        mWidget = Get<Widget>();
        mPanel = Get<WidgetPanel>();
        LateTick();
    }

    public override void LateTick()
    {
        if (mWidget.IsAlive()) mWidget.alpha = alpha;
        if (mPanel.IsAlive()) mPanel.alpha = alpha;
    }
}
