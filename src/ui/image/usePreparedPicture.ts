import { useEffect, useState } from 'react';
import { downscaleAvatarSource } from './avatarImage.ts';

interface PreparedPicture {
  /** The URL of a copy that is small enough to work with. The URL is valid while the component is mounted. */
  url?: string;
  /** The error, if the image can't be used. */
  failure?: unknown;
}

/** Prepares an image that the user has chosen, so that it can be cropped. */
export function usePreparedPicture(file: File): PreparedPicture {
  const [prepared, setPrepared] = useState<PreparedPicture>({});
  useEffect(() => {
    let shown = true;
    let url = '';
    downscaleAvatarSource(file).then(
      (picture) => {
        if (!shown) return;
        url = URL.createObjectURL(picture);
        setPrepared({ url });
      },
      (failure: unknown) => shown && setPrepared({ failure }),
    );
    return () => {
      shown = false;
      URL.revokeObjectURL(url);
    };
  }, [file]);
  return prepared;
}
