import { useEffect, useState } from 'react';
import { downscaleAvatarSource } from './avatarImage.ts';

interface PreparedPicture {
  /** The address of a copy that is small enough to work with, for as long as it is shown. */
  url?: string;
  /** Why there is none. */
  failure?: unknown;
}

/** A picture that the user has chosen, ready to be cut. */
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
