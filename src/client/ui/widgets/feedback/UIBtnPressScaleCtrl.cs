namespace Trelm.UI;

/// <summary>Scales a button while it is pressed. When the button becomes smaller, the area that reacts to touches keeps its size.</summary>
public sealed class UIBtnPressScaleCtrl : PressResponse
{
    public Transform? targetTrans;
    public float targetScale = 1.2f;
    public Vector3 originScale = Vector3.One;

    Picture? targetPic;
    BoxCollider? targetCollider;
    float colliderOriginalWidth = 100f, colliderOriginalHeight = 100f;

    public void SetBtnScaleCtrlState(bool isEnable, float originalVal)
    {
        Enabled = isEnable;
        originScale = new(originalVal, originalVal, 1f);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (targetTrans != null) targetPic = targetTrans!.Object.GetBelow<Picture>();
        if (!targetPic.IsAlive() || targetPic.Get<BoxCollider>() is not { } box) return;
        targetCollider = box;
        colliderOriginalWidth = box.Size.X;
        colliderOriginalHeight = box.Size.Y;
    }

    protected override void OnPressed(GameObject target, bool pressed)
    {
        if (!Enabled || targetTrans == null) return;
        var scale = originScale * (pressed ? targetScale : 1f);
        targetTrans!.LocalScale = scale;
        if (targetPic is { fitsCollider: true })
        {
            colliderOriginalWidth = targetPic.width;
            colliderOriginalHeight = targetPic.height;
        }
        // The collider is scaled together with the button. Dividing its size by the scale undoes this, except while the button is enlarged.
        var isEnlarged = pressed && targetScale > 1f;
        var canDivideByScale = scale.X > 0.01f && scale.Y > 0.01f;
        if (targetCollider.IsAlive() && canDivideByScale && !isEnlarged)
            targetCollider.Size = new(colliderOriginalWidth / scale.X, colliderOriginalHeight / scale.Y, 1f);
    }
}
