interface NamedDevice {
  platform: 'apns' | 'fcm';
  os_version?: string;
}

/** What the list of devices calls a phone: its kind, and its system where that is known. */
export function pushDeviceName({ platform, os_version: system = '' }: NamedDevice): string {
  const kind = platform === 'apns' ? 'iPhone' : 'Android';
  const version = system.trim();
  if (version.toLowerCase().startsWith(kind.toLowerCase())) return version;
  return version ? `${kind} · ${version}` : kind;
}
