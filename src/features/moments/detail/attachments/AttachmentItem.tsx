import { type ReactNode, useState } from 'react';
import { isPicture } from '#base/isPicture.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import {
  DownloadIcon,
  ExternalLinkIcon,
  EyeIcon,
  FileTextIcon,
  ImageIcon,
} from '#ui/icons/icons.ts';
import { attachmentFallbackName, isPreviewable } from './attachment.ts';
import type { AttachmentDownload } from './attachmentRefreshDelay.ts';
import { formatByteSize } from './formatByteSize.ts';

interface AttachmentItemProps {
  source: MomentSource;
  download: AttachmentDownload;
  loading: boolean;
  onPreview: (name: string) => void;
}

/** Pictures above this size load with low priority, so that smaller pictures appear first. */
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
          // Few browsers support all picture formats of phones, such as HEIC. Show an icon for these pictures.
          onError={() => setUndrawable(true)}
        />
      ) : (
        <Icon size={18} />
      )}
    </span>
  );
}

/**
 * Shows one attachment of a moment. A short text opens in a dialog, a picture in a new tab, and any other file is
 * downloaded.
 */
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
      // Without `href`, an `a` element doesn't have the role of a link.
      role={download ? undefined : 'link'}
      href={download?.download_url}
      // Open only pictures, and download all other files. An HTML file from somebody else must not run inside this
      // client.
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
