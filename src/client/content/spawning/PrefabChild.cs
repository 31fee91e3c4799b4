namespace Trelm.Content;

/// <summary>Shows a template as a child of its own object, for a while and after a while.</summary>
public sealed class PrefabChild : Component
{
    public string assetPath = "";
    public float delayActive;

    /// <summary>0 or less shows it until this component is disabled.</summary>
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

    /// <summary>Keeps the child for the next time.</summary>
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
        ResourcesUtil.DespawnGameObj(m_childGameObject, false, true);
        m_childGameObject = null;
    }
}
