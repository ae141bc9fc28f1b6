import { type RefObject, useState } from 'react';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { type PosterSize, posterImage } from './posterImage.ts';

export type PosterWork = 'save' | 'share';

/** Exports a poster as a picture and passes it to a callback. Ignores other calls while one is running. */
export function usePosterWork(element: RefObject<HTMLElement | null>, size?: PosterSize) {
  const [isWorking, run] = useOneAtATime();
  const [work, setWork] = useState<PosterWork>('save');
  return {
    working: isWorking ? work : undefined,
    withImage: (
      kind: PosterWork,
      use: (image: Blob) => Promise<void>,
      fail: (failure: unknown) => void,
    ) =>
      run(async () => {
        setWork(kind);
        try {
          await use(await posterImage(element.current!, size));
        } catch (failure) {
          fail(failure);
        }
      }),
  };
}
