import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PdfFrame } from '#ui/common/PdfFrame.tsx';
import { ExternalLinkIcon } from '#ui/icons/icons.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { loadFile } from './loadFile.ts';
import { WordDocument } from './WordDocument.tsx';

interface DocumentPreviewProps {
  kind: 'pdf' | 'docx';
  url: string;
  title: string;
}

/** A document that lies in the cloud, or the way to it where it can't be shown. */
export function DocumentPreview({ kind, url, title }: DocumentPreviewProps) {
  const { t } = useTranslation();
  const { value: file, error } = useLoaded(url, (signal) => loadFile(url, signal));
  const [unreadable, setUnreadable] = useState<Blob>();

  if (error !== undefined || (file && file === unreadable))
    return (
      <div className="flex items-center gap-2 text-sm text-muted">
        {t('projects.files.previewUnsupported')}
        <Button asChild variant="ghost" size="icon-sm" tooltip={t('projects.files.openFile')}>
          <a
            href={url}
            target="_blank"
            rel="noopener noreferrer"
            aria-label={t('projects.files.openFile')}
          >
            <ExternalLinkIcon size={16} />
          </a>
        </Button>
      </div>
    );
  if (!file) return <Skeleton className="h-64" />;
  if (kind === 'docx')
    return <WordDocument title={title} file={file} onFailure={() => setUnreadable(file)} />;
  return (
    <div className="flex h-[max(24rem,70dvh)]">
      <PdfFrame file={file} title={title} />
    </div>
  );
}
