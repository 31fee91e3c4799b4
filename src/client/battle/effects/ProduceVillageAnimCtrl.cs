namespace Trelm.Battle;

/// <summary>
/// Shows the state of a village on its model. Besides everything that other buildings show, a village has the flag of its owner.
/// </summary>
[Exposed]
public sealed class ProduceVillageAnimCtrl : ProduceBuildingAnimCtrl
{
    static readonly ShaderProperty logo = "_LogoTex", tint = "_TintCol";

    [NotExposed] public Animator? m_animator;
    [NotExposed] public Renderer? m_rdFlag;

    public Animator? GetAnimator() => m_animator.IsAlive() ? m_animator : null;

    /// <summary>Sets the picture and the background colour of the flag.</summary>
    public void SetVillageFlag(Texture? flag, Color background)
    {
        if (!m_rdFlag.IsAlive()) return;
        m_rdFlag.GetBlock(cachedMatProperty);
        cachedMatProperty.SetTexture(logo, flag);
        cachedMatProperty.SetColor(tint, background);
        m_rdFlag.SetBlock(cachedMatProperty);
    }
}
