namespace Trelm.Content;

/// <summary>Shows an instance of a template below its own object. It can appear after a delay and disappear after a while.</summary>
public sealed class PrefabChild : Component
{
    public string assetPath = "";

    /// <summary>Seconds until the child appears.</summary>
    public float delayActive;

    /// <summary>Seconds until the child disappears. With 0 or less, it is visible until this component is disabled.</summary>
    public float duration;

    GameObject? m_childGameObject;

    protected override void OnEnabled()
    {
        if (string.IsNullOrEmpty(assetPath)) return;
        if (delayActive > 0f) After(delayActive, ActiveChild);
        else ActiveChild();
    }

    public void ActiveChild()
    {
        if (m_childGameObject == null) m_childGameObject = ResourcesUtil.SpawnGameObj(assetPath, Transform);
        else m_childGameObject.SetActive(true);
        if (duration > 0f) After(duration, DeactiveChild);
    }

    /// <summary>Hides the child but keeps it for the next time.</summary>
    public void DeactiveChild()
    {
        if (m_childGameObject != null) m_childGameObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        DeactiveChild();
        CancelDelayed();
    }

    protected override void OnDestroyed()
    {
        CancelDelayed();
        ResourcesUtil.DespawnGameObj(m_childGameObject, moveOutOfCamera: false, reparent: true);
        m_childGameObject = null;
    }
}
