namespace Trelm.Foundation;

/// <summary>Marks a field that editors show but do not change.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;
