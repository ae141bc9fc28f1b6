import { type ReactNode, useState } from 'react';
import { isPicture } from '#base/isPicture.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  DownloadIcon,
  ExternalLinkIcon,
  EyeIcon,
  FileTextIcon,
  ImageIcon,
} from '#ui/icons/icons.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import { attachmentFallbackName, isPreviewable } from './attachment.ts';
import type { AttachmentDownload } from './attachmentRefreshDelay.ts';
import { formatByteSize } from './formatByteSize.ts';

interface AttachmentItemProps {
  source: MomentSource;
  download: AttachmentDownload;
  loading: boolean;
  onPreview: (name: string) => void;
}

/** From here on a picture waits until the others are there. */
const largePicture = 1024 ** 2;

function Picture({ source, download }: Pick<AttachmentItemProps, 'source' | 'download'>) {
  const [isUndrawable, setUndrawable] = useState(false);
  const Icon = source.type === 'image' ? ImageIcon : FileTextIcon;
  return (
    <span className="vl-attachment__picture">
      {download?.asset.mime_type.startsWith('image/') && !isUndrawable ? (
        <img
          src={download.download_url}
          alt=""
          loading="lazy"
          decoding="async"
          fetchPriority={download.asset.size_bytes > largePicture ? 'low' : 'auto'}
          // Few browsers know the pictures of every telephone.
          onError={() => setUndrawable(true)}
        />
      ) : (
        <Icon size={18} />
      )}
    </span>
  );
}

/** One file of a moment: a short text opens here, a picture beside it, and everything else is downloaded. */
export function AttachmentItem({ source, download, loading, onPreview }: AttachmentItemProps) {
  const { t } = useTranslation();
  const name = download?.asset.filename || attachmentFallbackName(source, t('detail.attachment'));
  const state = t(loading ? 'detail.attachmentLoading' : 'detail.attachmentUnavailable');
  const content = (action: ReactNode) => (
    <>
      <Picture source={source} download={download} />
      <span className="grid min-w-0 flex-1">
        <span className="truncate text-sm font-medium">{name}</span>
        <span className="text-xs text-muted">
          {download ? formatByteSize(download.asset.size_bytes) : state}
        </span>
      </span>
      {action}
    </>
  );
  if (isPreviewable(source, download)) {
    return (
      <button
        type="button"
        aria-haspopup="dialog"
        className="vl-attachment"
        onClick={() => onPreview(name)}
      >
        {content(<EyeIcon size={16} />)}
      </button>
    );
  }
  const opens = isPicture(download?.asset.mime_type ?? '');
  return (
    <a
      // Without an address it would be none.
      role={download ? undefined : 'link'}
      href={download?.download_url}
      // Nobody's page is to open within this client.
      download={opens ? undefined : name}
      target="_blank"
      rel="noreferrer"
      aria-disabled={download === undefined}
      className="vl-attachment"
    >
      {content(opens ? <ExternalLinkIcon size={16} /> : <DownloadIcon size={16} />)}
    </a>
  );
}
