import { useEffect, useEffectEvent, useState } from 'react';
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

interface FetchedImageProps {
  url: string;
  className?: string;
  alt: string;
  onError: () => void;
}

/** Fetches an image from another site and shows it with an object URL, which counts as part of this page. */
function FetchedImage({ url, className, alt, onError }: FetchedImageProps) {
  const [objectUrl, setObjectUrl] = useState<string>();
  const reportError = useEffectEvent(onError);
  useEffect(() => {
    const control = new AbortController();
    const { signal } = control;
    let createdUrl: string | undefined;
    async function load(): Promise<void> {
      const response = await fetch(url, { mode: 'cors', cache: 'reload', signal });
      if (!response.ok) throw new Error(`persona image ${response.status}`);
      const picture = await response.blob();
      if (signal.aborted) return;
      createdUrl = URL.createObjectURL(picture);
      setObjectUrl(createdUrl);
    }
    load().catch(() => {
      if (!signal.aborted) reportError();
    });
    return () => {
      control.abort();
      if (createdUrl) URL.revokeObjectURL(createdUrl);
    };
  }, [url]);
  return (
    <img
      className={className}
      alt={alt}
      draggable={false}
      src={objectUrl}
      data-export-pending={objectUrl ? undefined : ''}
      onError={onError}
    />
  );
}

/** Shows the image from the service. If this image can't be loaded, shows the one that is part of the client. */
function ImageWithFallback({
  imageKey = '',
  code = '',
  className,
  alt = '',
  exportable = false,
}: PersonaImageProps) {
  const remoteUrl = remotePersonaImageUrl(imageKey);
  const [failedCount, setFailedCount] = useState(0);
  const url = [remoteUrl, localPersonaImageUrl(imageKey, code)].filter(Boolean)[failedCount];
  if (!url) return null;
  const image = { className, alt, onError: () => setFailedCount(failedCount + 1) };
  if (exportable && url === remoteUrl) return <FetchedImage url={url} {...image} />;
  return <img {...image} alt={alt} draggable={false} src={url} />;
}

/** Shows the image of a persona. Failed images are loaded again when the connection returns. */
export function PersonaImage(props: PersonaImageProps) {
  const isOnline = useOnlineState();
  return <ImageWithFallback key={`${isOnline} ${props.imageKey} ${props.code}`} {...props} />;
}
