import { useTranslation } from '#texts/texts.ts';
import { StillPage } from '#ui/common/StillPage.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { binaryPreviewKind } from './binaryPreviewKind.ts';
import { DocumentPreview } from './DocumentPreview.tsx';
import type { FileContent } from './readProjectFile.ts';

interface ProjectFilePreviewProps {
  path: string;
  content: FileContent;
}

/** A file of a project, to read. */
export function ProjectFilePreview({ path, content: { text, binary } }: ProjectFilePreviewProps) {
  const { t } = useTranslation();
  if (binary?.kind === 'image')
    return <img src={binary.url} alt={path} className="mx-auto max-w-full rounded-sm" />;
  if (binary) return <DocumentPreview kind={binary.kind} url={binary.url} title={path} />;
  if (/\.html?$/i.test(path))
    return <StillPage title={path} html={text ?? ''} className="h-[max(24rem,70dvh)] rounded-sm" />;
  if (/\.(md|markdown|mdx)$/i.test(path)) return <MarkdownView label={path} markdown={text} />;
  if (binaryPreviewKind(path) && !text)
    return <p className="text-sm text-muted">{t('projects.files.previewUnsupported')}</p>;
  return (
    <pre className="font-mono text-[0.8125rem] leading-relaxed wrap-anywhere whitespace-pre-wrap select-text">
      {text}
    </pre>
  );
}
