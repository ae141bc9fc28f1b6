const patienceMs = 750;
/**
 * Browsers often know the duration only after they have read the file to its end. A seek to this time makes them do so.
 */
const beyondTheEnd = Number.MAX_SAFE_INTEGER;

const wholeSeconds = (seconds: number): number | undefined =>
  Number.isFinite(seconds) && seconds > 0 && seconds < beyondTheEnd
    ? Math.ceil(seconds)
    : undefined;

/**
 * Returns the duration of a recorded file in whole seconds, or undefined if it can't be found. Browsers often write no
 * duration into the files that they record.
 */
export async function probeMediaDuration(file: Blob): Promise<number | undefined> {
  const media = document.createElement(file.type.startsWith('video/') ? 'video' : 'audio');
  const address = URL.createObjectURL(file);
  const probing = new AbortController();
  const { signal } = probing;

  const duration = await new Promise<number | undefined>((resolve) => {
    const giveUp = () => resolve(undefined);
    const read = () => {
      const seconds = wholeSeconds(media.duration) ?? wholeSeconds(media.currentTime);
      if (seconds !== undefined) resolve(seconds);
    };
    const seek = () => {
      read();
      for (const event of ['durationchange', 'timeupdate', 'seeked'])
        media.addEventListener(event, read, { signal });
      try {
        media.currentTime = beyondTheEnd;
      } catch {
        giveUp();
      }
    };
    media.addEventListener('loadedmetadata', seek, { signal });
    media.addEventListener('error', giveUp, { signal });
    media.addEventListener('abort', giveUp, { signal });
    const timer = setTimeout(giveUp, patienceMs);
    signal.addEventListener('abort', () => clearTimeout(timer));
    media.preload = 'metadata';
    media.src = address;
  });

  probing.abort();
  media.removeAttribute('src');
  media.load();
  URL.revokeObjectURL(address);
  return duration;
}
