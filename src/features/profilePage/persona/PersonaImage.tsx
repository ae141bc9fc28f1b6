import { useEffect, useState } from 'react';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { localPersonaImageUrl, remotePersonaImageUrl } from './personaPicture.ts';

interface PersonaImageProps {
  imageKey?: string;
  code?: string;
  className?: string;
  alt?: string;
  /**
   * Whether the image will be part of an exported picture. Browsers forbid exporting images from other sites unless a
   * script fetches them.
   */
  exportable?: boolean;
}

/** Fetches an image from another site. Returns an object URL, which counts as part of this page. */
function useFetchedPicture(url: string | undefined, onFailure: () => unknown): string | undefined {
  const [fetched, setFetched] = useState<{ url: string; own: string }>();
  useEffect(() => {
    if (!url) return undefined;
    const control = new AbortController();
    let own: string | undefined;
    async function load(address: string) {
      const { signal } = control;
      const answer = await fetch(address, { mode: 'cors', cache: 'reload', signal });
      if (!answer.ok) throw new Error(`persona image ${answer.status}`);
      const picture = await answer.blob();
      if (signal.aborted) return;
      own = URL.createObjectURL(picture);
      setFetched({ url: address, own });
    }
    load(url).catch(() => {
      if (!control.signal.aborted) onFailure();
    });
    return () => {
      control.abort();
      if (own) URL.revokeObjectURL(own);
    };
    // oxlint-disable-next-line react-hooks/exhaustive-deps -- the caller only notes the failure
  }, [url]);
  return fetched?.url === url ? fetched?.own : undefined;
}

function Picture({
  imageKey = '',
  code = '',
  className,
  alt = '',
  exportable = false,
}: PersonaImageProps) {
  const local = localPersonaImageUrl(imageKey, code);
  const [failed, setFailed] = useState<readonly string[]>([]);
  const source = [remotePersonaImageUrl(imageKey), local].find(
    (url) => url !== undefined && !failed.includes(url),
  );
  const isRemote = source !== local;
  const noteFailure = () => source && setFailed([...failed, source]);
  const fetched = useFetchedPicture(exportable && isRemote ? source : undefined, noteFailure);
  const shown = exportable && isRemote ? fetched : source;
  if (!source) return null;
  return (
    <img
      className={className}
      alt={alt}
      draggable={false}
      src={shown}
      data-export-pending={shown ? undefined : ''}
      onError={noteFailure}
    />
  );
}

/**
 * Shows the image of a persona, from the service or else from the client. Failed images are loaded again when the
 * connection returns.
 */
export const PersonaImage = (props: PersonaImageProps) => (
  <Picture key={String(useOnlineState())} {...props} />
);
