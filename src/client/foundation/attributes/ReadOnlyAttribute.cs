namespace Trelm.Foundation;

/// <summary>Shows a field to editors without letting them change it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ReadOnlyAttribute : Attribute;
