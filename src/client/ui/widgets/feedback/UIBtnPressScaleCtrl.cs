namespace Trelm.UI;

/// <summary>Scales a button while it is pressed. When the button becomes smaller, the area that reacts to touches keeps its size.</summary>
public sealed class UIBtnPressScaleCtrl : PressResponse
{
    /// <summary>The object to scale.</summary>
    public Transform? targetTrans;

    /// <summary>Scale of the pressed button, as a factor of its scale while it is not pressed.</summary>
    public float targetScale = 1.2f;

    /// <summary>Scale of the button while it is not pressed.</summary>
    public Vector3 originScale = Vector3.One;

    Picture? targetPic;

    /// <summary>The box that receives the touches.</summary>
    BoxCollider? targetCollider;

    /// <summary>Size of the collider at a scale of 1.</summary>
    float colliderOriginalWidth = 100f, colliderOriginalHeight = 100f;

    /// <summary>Enables or disables this component, and sets the scale of the button while it is not pressed.</summary>
    public void SetBtnScaleCtrlState(bool isEnable, float originalVal)
    {
        Enabled = isEnable;
        originScale = new(originalVal, originalVal, 1f);
    }

    /// <summary>Finds the picture of the button and the collider that receives its touches.</summary>
    protected override void OnStarted()
    {
        base.OnStarted();
        if (targetTrans != null) targetPic = targetTrans!.Object.GetBelow<Picture>();
        if (!targetPic.IsAlive() || targetPic.Get<BoxCollider>() is not { } box) return;
        targetCollider = box;
        colliderOriginalWidth = box.Size.X;
        colliderOriginalHeight = box.Size.Y;
    }

    /// <summary>Sets the scale of the button, and adapts the area that reacts to touches.</summary>
    protected override void OnPressed(GameObject target, bool pressed)
    {
        if (!Enabled || targetTrans == null) return;
        var scale = originScale * (pressed ? targetScale : 1f);
        targetTrans!.LocalScale = scale;
        // The collider follows the size of the picture, which may have changed since the start.
        if (targetPic is { fitsCollider: true })
        {
            colliderOriginalWidth = targetPic.width;
            colliderOriginalHeight = targetPic.height;
        }
        // The collider is scaled together with the button. Divide its size by the scale, so that it covers the same area as before.
        // While the button is enlarged, its collider may be larger, too.
        var isEnlarged = pressed && targetScale > 1f;
        var canDivideByScale = scale.X > 0.01f && scale.Y > 0.01f;
        if (targetCollider.IsAlive() && canDivideByScale && !isEnlarged)
            targetCollider.Size = new(colliderOriginalWidth / scale.X, colliderOriginalHeight / scale.Y, 1f);
    }
}
