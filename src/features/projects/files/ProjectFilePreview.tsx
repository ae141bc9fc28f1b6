/*
 * Chooses how to show one file: as an image, a PDF or Word document, a sandboxed HTML page,
 * rendered Markdown or plain text. `ProjectFilePreview` looks at `content.binary` first and at the
 * extension of the path after that. PDF and Word files go on to `DocumentPreview`, which loads the
 * URL as a Blob and hands it to the matching viewer. If loading fails, or the Word viewer reports
 * a failure, a link to the URL takes the place of the preview.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { loadFile } from '#transport/calls/loadFile.ts';
import { Button } from '#ui/base/Button.tsx';
import { PdfFrame } from '#ui/common/PdfFrame.tsx';
import { SandboxedPage } from '#ui/common/SandboxedPage.tsx';
import { ExternalLinkIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { binaryPreviewKind } from './binaryPreviewKind.ts';
import type { FileContent } from './readProjectFile.ts';
import { WordDocument } from './WordDocument.tsx';

interface DocumentPreviewProps {
  kind: 'pdf' | 'docx';
  url: string;
  title: string;
}

/** Shows a document from the cloud. If this isn't possible, shows a link to the document instead. */
function DocumentPreview({ kind, url, title }: DocumentPreviewProps) {
  const { t } = useTranslation();
  const { value: file, error } = useLoaded(url, (signal) => loadFile(url, signal));
  // Keeps the Blob that couldn't be rendered instead of a flag, so that a failure counts for that
  // Blob only. A file loaded later is a different object and gets its own attempt.
  const [unreadable, setUnreadable] = useState<Blob>();

  // The check of `file` matters: before anything is loaded, `file` and `unreadable` are both
  // undefined and therefore equal, which would show the link instead of the skeleton.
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

interface ProjectFilePreviewProps {
  path: string;
  content: FileContent;
}

export function ProjectFilePreview({ path, content: { text, binary } }: ProjectFilePreviewProps) {
  const { t } = useTranslation();
  if (binary?.kind === 'image')
    return <img src={binary.url} alt={path} className="mx-auto max-w-full rounded-sm" />;
  // Images have been handled above, so the kind can only be 'pdf' or 'docx' here, as
  // `DocumentPreview` requires.
  if (binary) return <DocumentPreview kind={binary.kind} url={binary.url} title={path} />;
  if (/\.html?$/i.test(path))
    return (
      <SandboxedPage title={path} html={text ?? ''} className="h-[max(24rem,70dvh)] rounded-sm" />
    );
  if (/\.(md|markdown|mdx)$/i.test(path)) return <MarkdownView label={path} markdown={text} />;
  // A path like `plan.pdf` can come without `binary`, for example with text extracted on this
  // computer. Such text is shown below. The message is only for an empty one, while an empty
  // `a.txt` gives an empty block.
  if (binaryPreviewKind(path) && !text)
    return <p className="text-sm text-muted">{t('projects.files.previewUnsupported')}</p>;
  return (
    <pre className="font-mono text-[0.8125rem] leading-relaxed wrap-anywhere whitespace-pre-wrap select-text">
      {text}
    </pre>
  );
}
