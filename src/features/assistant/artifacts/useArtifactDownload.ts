/*
 * Fetches a file from the service at the moment of the download and hands it to the host for
 * saving, with a translated message for failures.
 */
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';

/** Returns a function that downloads the newest revision of a file. */
export function useArtifactDownload({ artifact_id, name, title }: ProfileChatArtifact) {
  const { t } = useTranslation();
  const { saving: downloading, save } = useSaving();
  const download = () =>
    save(async () => {
      const { blob } = await chatArtifactsApi.getProfileChatArtifact(artifact_id);
      // The name comes from the record passed to the hook, not from the reply. An empty name falls
      // back to the title.
      await saveFile(blob, name || title);
    }, t('assistant.artifacts.downloadFailed'));
  return { downloading, download };
}
