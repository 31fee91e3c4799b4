namespace Trelm.UI;

/// <summary>What a piece of a rich text is.</summary>
public enum RichElementType { Text, Image, Button, Custom, Newline }
