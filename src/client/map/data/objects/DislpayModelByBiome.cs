using Trelm.Hexagons;

namespace Trelm.Map;

/// <summary>
/// Shows the model that fits the ground of the current map. After a change of the map, the model is chosen again only when the component is
/// disabled and enabled.
/// </summary>
public sealed class DislpayModelByBiome : UpdatableT<DislpayModelByBiome, EnumOnlyUpdate>
{
    /// <summary>Model for grassland, and for all kinds of ground without a model of their own.</summary>
    public GameObject? m_GrasslandModel;
    public GameObject? m_SnowModel, m_DesertModel, m_WastlandModel;

    GameObject? currentModel;

    /// <summary>True when the model for the current map was chosen.</summary>
    bool inited;

    /// <summary>Chooses the model as soon as there is a map.</summary>
    public override void Tick()
    {
        if (inited || World2D.Instance?.mapInst is not { } map) return;
        currentModel = GetModelByBiome((int)map.mapInfo.biomeType);
        if (currentModel != null) currentModel.SetActive(true);
        inited = true;
    }

    public GameObject? GetModelByBiome(int biome) => (BiomeType)biome switch
    {
        BiomeType.Snow => m_SnowModel,
        BiomeType.Wasteland => m_WastlandModel,
        BiomeType.Desert => m_DesertModel,
        _ => m_GrasslandModel,
    };

    /// <summary>Hides all models until <see cref="Tick"/> chooses one.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        inited = false;
        foreach (var model in new[] { m_GrasslandModel, m_SnowModel, m_DesertModel, m_WastlandModel })
        {
            if (model != null) model.SetActive(false);
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (currentModel != null) currentModel.SetActive(false);
    }
}
