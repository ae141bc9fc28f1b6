import { useEffect, useState } from 'react';
import { localPersonaImageUrl, remotePersonaImageUrl } from './personaPicture.ts';

interface PersonaImageProps {
  imageKey?: string;
  code?: string;
  className?: string;
  alt?: string;
  /** It will be drawn into a file: a picture of another site must be fetched for that. */
  exportable?: boolean;
}

/** The remote picture as one of this page's own. */
function useFetchedPicture(url: string | undefined, onFailure: () => void): string | undefined {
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

/** The picture of a persona. Where the service's own cannot be shown, the one that comes with the client stands in. */
export function PersonaImage({
  imageKey = '',
  code = '',
  className,
  alt = '',
  exportable = false,
}: PersonaImageProps) {
  const wanted = remotePersonaImageUrl(imageKey);
  const [failed, setFailed] = useState<string>();
  const remote = wanted === failed ? undefined : wanted;
  const noteFailure = () => setFailed(wanted);
  const fetched = useFetchedPicture(exportable ? remote : undefined, noteFailure);
  const isPending = exportable && remote !== undefined && fetched === undefined;
  const shown = exportable ? fetched : remote;
  return (
    <img
      className={className}
      alt={alt}
      draggable={false}
      src={isPending ? undefined : (shown ?? localPersonaImageUrl(imageKey, code))}
      data-export-pending={isPending ? '' : undefined}
      onError={remote ? noteFailure : undefined}
    />
  );
}
