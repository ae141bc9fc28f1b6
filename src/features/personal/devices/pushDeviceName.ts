interface NamedDevice {
  platform: 'apns' | 'fcm';
  os_version?: string;
}

/** Returns the name of a phone for the list of devices: its type, and the version of its system if known. */
export function pushDeviceName({ platform, os_version: system = '' }: NamedDevice): string {
  const kind = platform === 'apns' ? 'iPhone' : 'Android';
  const version = system.trim();
  if (version.toLowerCase().startsWith(kind.toLowerCase())) return version;
  return version ? `${kind} · ${version}` : kind;
}
