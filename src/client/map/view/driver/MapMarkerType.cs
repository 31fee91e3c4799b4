namespace Trelm.Map;

public enum MapMarkerType { Foreground, Shoal }
