import '#base/unbuilt.ts';

export type DeviceChannelState = 'offline' | 'connecting' | 'online';
