import { channelGuard } from './channel.ts';

/** Opens the next socket. Whatever opens it stands above everything that may lose it, so it is called for, not imported. */
export async function connectAgain(): Promise<void> {
  const isCurrent = channelGuard();
  const { connectRealtime } = await import('./connect.ts');
  if (isCurrent()) await connectRealtime();
}
