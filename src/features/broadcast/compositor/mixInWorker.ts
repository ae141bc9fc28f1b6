import { copiedFrames } from './copiedFrames.ts';
// Include the worker in the page's script. A separate file could be missing after an update of the client.
import MixingWorker from './mixingWorker.ts?worker&inline';
import type { MixingMessage } from './mixingWorker.ts';
import type { PictureLayout } from './picture.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

interface SharedWorker {
  worker: Worker;
  /** The ids of the running mixers. */
  mixers: Set<string>;
  /** The tracks whose frames the worker gets. */
  followed: WeakSet<MediaStreamTrack>;
}

/** The worker of all running mixers. Mixers that show the same track share its frames, which saves much work. */
let shared: SharedWorker | undefined;

/** Mixes pictures in a worker, which leaves the page free for other work. */
export function mixInWorker(options: MixingOptions): PictureMixer {
  shared ??= { worker: new MixingWorker(), mixers: new Set(), followed: new WeakSet() };
  const { worker, mixers, followed } = shared;
  const send = (message: MixingMessage, transfer: Transferable[] = []) =>
    worker.postMessage(message, transfer);
  const output = new MediaStreamTrackGenerator({ kind: 'video' });
  const mixer = output.id;
  mixers.add(mixer);
  send({ step: 'begin', mixer, output: output.writable, ...options }, [output.writable]);
  /** The track of each picture, by the id of the picture. */
  const tracks = new Map<string, MediaStreamTrack>();
  let layouts: readonly PictureLayout[] = [];

  /** Sends the layouts whose pictures all have a track. In the worker, a picture has the id of its track. */
  function arrange(): void {
    const possible = layouts.filter((places) => places.every(({ id }) => tracks.has(id)));
    const named = possible.map((places) =>
      places.map((place) => ({ ...place, id: tracks.get(place.id)!.id })),
    );
    send({ step: 'arrange', mixer, layouts: named });
  }

  /** Sends the frames of a track to the worker until the track ends. */
  function readTrack(track: MediaStreamTrack): void {
    if (followed.has(track)) return;
    followed.add(track);
    const frames = copiedFrames(track as MediaStreamVideoTrack);
    send({ step: 'follow', track: track.id, frames }, [frames]);
  }

  return {
    track: output,
    show(id, stream) {
      const [track] = stream?.getVideoTracks() ?? [];
      if (track === tracks.get(id)) return;
      if (track?.readyState === 'live') {
        tracks.set(id, track);
        readTrack(track);
      } else tracks.delete(id);
      arrange();
    },
    arrange(next) {
      layouts = next;
      arrange();
    },
    stop() {
      output.stop();
      send({ step: 'end', mixer });
      mixers.delete(mixer);
      if (mixers.size > 0) return;
      worker.terminate();
      if (shared?.worker === worker) shared = undefined;
    },
  };
}
