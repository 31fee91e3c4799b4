namespace Trelm.Map;

/// <summary>The token of a unit on the campaign map.</summary>
[Exposed]
public sealed class CampaignUnitComp : Component
{
    public MeshRenderer? UnitMesh;
    public GameObject? UnitFX;
    public SoundSource? m_AudioCtrl;

    public void SetColor(Color inColor)
    {
        if (UnitMesh != null && UnitMesh.Material is { } material) material.SetColor(MapShader.TintCol, inColor);
    }

    public void ShowFX(bool isShow)
    {
        if (UnitFX != null) UnitFX.SetActive(isShow);
    }

    /// <summary>Plays the sound of the token when it is dropped on the map.</summary>
    public void PlayDropAudio()
    {
        if (m_AudioCtrl != null) m_AudioCtrl.Play();
    }
}
