namespace Trelm.Map;

/// <summary>The pieces of river bank on a node. They are never saved, because the map editor creates them again.</summary>
public sealed class RiverBankComponent : MapNodeComponent
{
    readonly List<RiverBankData> data = [];

    public RiverBankComponent() => type = ComponentType.RiverBank;

    public void AddData(RiverBankData d) => data.Add(d);
    public List<RiverBankData> GetData() => data;

    public override void Copy(IContainee reference)
    {
        if (reference is not RiverBankComponent other) return;
        data.AddRange(other.data.Select(static d => new RiverBankData { bank = d.bank, angle = d.angle }));
    }
}
