namespace Trelm.UI;

/// <summary>The kinds of elements in a rich text.</summary>
public enum RichElementType { Text, Image, Button, Custom, Newline }
