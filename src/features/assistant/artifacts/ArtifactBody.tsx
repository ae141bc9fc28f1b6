/*
 * Chooses how the panel shows a file: an editor, a PDF viewer, a web page, rendered text, slides
 * or just a download button. The content is the newest version or, if the user has picked one, an
 * older revision. An unsaved draft replaces the text of the newest version but never that of an
 * older one. HTML first appears without its scripts, and moves to a separate frame with its own
 * policy once the user agrees to run them.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { withFramePolicy } from '#ui/common/contentSecurityPolicy.ts';
import { PdfFrame } from '#ui/common/PdfFrame.tsx';
import { SandboxedPage } from '#ui/common/SandboxedPage.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { type ArtifactKind, artifactKind, artifactTitle } from './artifactKind.ts';
import { HtmlSourceEditor } from './HtmlSourceEditor.tsx';
import { splitSlides } from './splitSlides.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

const Waiting = () => (
  <div className="grid flex-1 place-items-center">
    <Spinner />
  </div>
);

/**
 * The module is imported dynamically. Until it arrives a spinner is shown, and if the import
 * fails, a view with a retry.
 */
const MarkdownSourceEditor = lazyPart(
  'artifact-editor',
  async () => (await import('./MarkdownSourceEditor.tsx')).MarkdownSourceEditor,
  ({ failure, onRetry }) =>
    failure ? <LoadFailedView cause={failure} onRetry={onRetry} /> : <Waiting />,
);

/** Shows a file of the assistant, or the editor for its text. */
export function ArtifactBody({ panel }: { panel: ArtifactPanelController }) {
  const { t } = useTranslation();
  const { newest, draft, viewedRevision, viewed } = panel;
  // No chosen revision means that the newest version is shown.
  const isOlder = viewedRevision !== undefined;
  const content = isOlder ? viewed : newest.value;

  // While the user is editing, a failed load doesn't replace the editor, because that would
  // unmount it along with the text being written.
  if (newest.error !== undefined && !newest.loading && !draft.isEditing)
    return (
      <LoadFailedView
        message={t('assistant.artifacts.previewFailed')}
        cause={newest.error}
        onRetry={newest.reload}
      />
    );
  if (!content) return <Waiting />;
  // An empty source can be edited too. Only a missing one leads on to the preview.
  if (draft.isEditing && !isOlder && content.source !== undefined) {
    const Editor =
      content.artifact.source_format === 'html' ? HtmlSourceEditor : MarkdownSourceEditor;
    // A new `draft.base` remounts the editor, so it starts from the new source instead of keeping
    // state that belongs to the old one.
    return <Editor key={draft.base} panel={panel} source={content.source} />;
  }

  const drafted = isOlder ? undefined : draft.readText?.();
  const kind = artifactKind(content.artifact);
  // An emptied draft is still a draft: `??` keeps the empty string and doesn't fall back to the
  // saved text.
  const text = drafted ?? content.text;
  // The PDF itself can't reflect unsaved changes. With a draft, the code goes on to the text
  // preview instead.
  if (kind === 'pdf' && drafted === undefined)
    return content.blob ? (
      <PdfFrame file={content.blob} title={artifactTitle(content.artifact)} />
    ) : (
      <Waiting />
    );
  if (text === undefined)
    return (
      <div className="grid flex-1 place-content-center justify-items-center gap-3 p-6 text-center text-muted">
        <p>{t('assistant.artifacts.panel.downloadOnly')}</p>
        <Button
          variant="secondary"
          loading={panel.downloading}
          onClick={() => void panel.download()}
        >
          {t('assistant.artifacts.download')}
        </Button>
      </div>
    );
  // The key remounts the page whenever its text changes. This resets the user's consent, so that
  // changed scripts don't run on the strength of an earlier click.
  if (kind === 'html')
    return <WebPage key={text} page={text} title={artifactTitle(content.artifact)} />;
  return (
    <TextPreview
      kind={kind}
      text={text}
      isDraft={drafted !== undefined}
      title={artifactTitle(content.artifact)}
    />
  );
}

/**
 * An empty page for HTML files with scripts. The content security policy of the application forbids scripts, so this
 * page has its own.
 */
const framePage = '/artifact.html';

function ScriptedFrame({ page, title }: { page: string; title: string }) {
  // React calls this with the frame and runs the returned function on removal. `useCallback` keeps
  // its identity while the page is the same. Otherwise each render would attach it again and
  // reload the frame, restarting the scripts.
  const show = useCallback(
    (frame: HTMLIFrameElement) => {
      // The sandbox lacks `allow-same-origin`, so the frame has an opaque origin that no target
      // origin could name. That is why the target is `*`.
      const handOver = () => frame.contentWindow?.postMessage(withFramePolicy(page), '*');
      // Registered before `src` is set, so the load can't be missed. With `once`, later loads in
      // the frame don't receive the page again.
      frame.addEventListener('load', handOver, { once: true });
      frame.src = framePage;
      return () => frame.removeEventListener('load', handOver);
    },
    [page],
  );
  return (
    <iframe
      ref={show}
      title={title}
      sandbox="allow-scripts"
      className="min-h-0 w-full flex-1 border-0 bg-white"
    />
  );
}

/** Whether an HTML page contains scripts or event handlers. */
function runsScripts(html: string): boolean {
  // A document made by `DOMParser` doesn't run its scripts, so the page can be inspected before
  // the user has decided.
  const page = new DOMParser().parseFromString(html, 'text/html');
  // Any attribute that starts with `on` counts, in either case: `<p onclick="go()">` is enough,
  // even without a script element.
  const isActive = (element: Element) =>
    element.localName === 'script' || element.getAttributeNames().some((name) => /^on/i.test(name));
  return [...page.querySelectorAll('*')].some(isActive);
}

/**
 * Shows an HTML page without its scripts. The user decides whether to run them, because scripts could send the content
 * to another site.
 */
function WebPage({ page, title }: { page: string; title: string }) {
  const { t } = useTranslation();
  // Nothing here sets this back to false. The scripts run until the component is removed or
  // remounted.
  const [isRunning, setRunning] = useState(false);
  const hasScripts = useMemo(() => runsScripts(page), [page]);
  if (isRunning) return <ScriptedFrame page={page} title={title} />;
  return (
    <>
      {hasScripts && (
        <Notice className="mx-4 my-3 flex-wrap">
          <output className="block">{t('assistant.artifacts.panel.scripts')}</output>
          <Button variant="outline" size="sm" className="mt-2" onClick={() => setRunning(true)}>
            {t('assistant.artifacts.panel.runScripts')}
          </Button>
        </Notice>
      )}
      <SandboxedPage linked title={title} html={page} className="min-h-0 flex-1" />
    </>
  );
}

interface TextPreviewProps {
  kind: ArtifactKind;
  text: string;
  /** Set when the text isn't saved yet. */
  isDraft: boolean;
  title: string;
}

function TextPreview({ kind, text, isDraft, title }: TextPreviewProps) {
  const { t } = useTranslation();
  // The note tells whether the text is an unsaved draft or merely lacks the layout of the file. It
  // appears for the three kinds whose real look the text can't show.
  const noteKey = isDraft ? 'draftNote' : 'layoutNote';
  return (
    <div className="min-h-0 flex-1 overflow-y-auto px-5 py-5">
      {['docx', 'pptx', 'pdf'].includes(kind) && (
        <p className="mb-4 text-xs text-muted">
          {t(`assistant.artifacts.panel.${noteKey}`, {
            kind: t(`assistant.artifacts.kind.${kind}`),
          })}
        </p>
      )}
      {kind === 'pptx' ? (
        <Slides text={text} />
      ) : (
        <MarkdownView markdown={text} label={title} windowed />
      )}
    </div>
  );
}

/**
 * Slides have no ids of their own, so their position serves as the key. The numbers shown start at
 * 1.
 */
function Slides({ text }: { text: string }) {
  const { t } = useTranslation();
  return (
    <ol className="flex flex-col gap-4">
      {splitSlides(text).map((slide, index) => (
        <li key={index} className="flex gap-3">
          <span className="w-5 shrink-0 pt-4 text-end text-xs text-faint tabular-nums">
            {index + 1}
          </span>
          <MarkdownView
            markdown={slide}
            label={t('assistant.artifacts.panel.slide', { index: index + 1 })}
            className="aspect-video min-w-0 flex-1 overflow-auto rounded-lg border border-line bg-raised p-5 shadow-sm"
          />
        </li>
      ))}
    </ol>
  );
}
