import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { plainHttpClient } from '#transport/calls/clients.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DownloadIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';

interface TextAttachmentPreviewProps {
  /** Name of the file, also used when the file is saved. */
  label: string;
  url: string;
  /** Text to show while the file is loading, or if it can't be loaded. */
  text?: string;
}

/** Decodes a text file. Returns undefined if the file isn't valid UTF-8. */
function readText(bytes: ArrayBuffer): string | undefined {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return undefined;
  }
}

async function loadText(url: string, signal: AbortSignal) {
  const { data } = await plainHttpClient.get<ArrayBuffer>(url, {
    responseType: 'arraybuffer',
    timeoutMs: 15_000,
    signal,
  });
  return { bytes: data, text: readText(data) };
}

/** Shows a text file, with a button to save the original file. */
export function TextAttachmentPreview({ label, url, text }: TextAttachmentPreviewProps) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  // Don't use the URL as the key, because a renewed URL would load the same file again.
  const file = useLoaded('file', (signal) => loadText(url, signal));
  const { bytes } = file.value ?? {};
  const shown = file.value?.text ?? text;

  if (shown === undefined && !bytes) {
    if (file.error === undefined)
      return (
        <div className="grid min-h-40 place-content-center">
          <Spinner />
        </div>
      );
    return (
      <LoadFailedView
        variant="inline"
        message={t('detail.attachmentUnavailable')}
        onRetry={file.reload}
      />
    );
  }
  return (
    <div className="grid gap-4">
      {shown === undefined ? (
        <p className="text-sm text-muted">{t('projects.files.previewUnsupported')}</p>
      ) : (
        <pre className="font-mono text-[0.8125rem] leading-relaxed wrap-anywhere whitespace-pre-wrap select-text">
          {shown}
        </pre>
      )}
      {bytes && (
        <Button
          variant="secondary"
          className="justify-self-end"
          loading={saving}
          onClick={() =>
            void save(() => saveFile(new Blob([bytes]), label), t('timeline.queue.downloadFailed'))
          }
        >
          <DownloadIcon size={16} />
          {t('assistant.artifacts.download')}
        </Button>
      )}
    </div>
  );
}
