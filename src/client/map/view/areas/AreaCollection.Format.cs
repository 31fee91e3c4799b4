namespace Trelm.Map;

public sealed partial class AreaCollection
{
    public override void Load(BinaryReader reader, int version) { }
    public override void Save(BinaryWriter writer, int version) => base.Save(writer, version);
}
