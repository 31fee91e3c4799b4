namespace Trelm.Shell;

/// <summary>The errors that stop the first scene until the player retries.</summary>
public enum DownLoadObbError { None = 0, NetWorkError = 1, GetBackDoorFileError = 2, GetObbFileLengthError = 3 }
