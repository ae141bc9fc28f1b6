import { useState } from 'react';

interface ConferenceCoverProps {
  url?: string;
  decoding?: 'async' | 'sync' | 'auto';
  className?: string;
}

const defaultPicture = '/conferences/hall.svg';

/** Shows the picture of a conference, or a default picture if there is none or it fails to load. */
export function ConferenceCover({ url, decoding = 'async', className }: ConferenceCoverProps) {
  const [failed, setFailed] = useState<string[]>([]);
  const picture = [url, defaultPicture].find(
    (candidate) => candidate && !failed.includes(candidate),
  );
  if (!picture) return null;
  return (
    <img
      src={picture}
      alt=""
      decoding={decoding}
      className={className}
      onError={() => setFailed([...failed, picture])}
    />
  );
}
