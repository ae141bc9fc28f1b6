import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { draw } from '#base/testing/draw.ts';
import { service } from '#base/testing/service.ts';
import { chatArtifactsApi } from '#features/assistant/artifacts/api.ts';
import { chatTurnsApi } from '#features/assistant/chat/api.ts';
import { toChatInput } from '#features/assistant/chat/input.ts';
import type { ProfileChatArtifact } from '#features/assistant/chat/records.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { ArtifactReview } from './ArtifactReview.tsx';

const show = (artifact: ProfileChatArtifact) =>
  draw(
    <ToastProvider>
      <ArtifactReview item={{ kind: 'artifact', id: 'a', title: '', seq: 1, artifact }} />
    </ToastProvider>,
  );

test('a newer revision waits until the user has ended with the one that is being changed', async () => {
  const ask = vi.spyOn(window, 'confirm').mockReturnValue(true);
  storeTokens(await service.signIn());
  const input = toChatInput('Write a document about the tides');
  const [artifact] = (await chatTurnsApi.chatWithProfileStream({ input })).artifacts;
  show(artifact!);
  await page.getByRole('tab', { name: 'Edit' }).click();
  const editor = page.getByRole('textbox', { name: 'Text of the file' });
  await expect.element(editor).toHaveFocus();
  await userEvent.keyboard(' Mine.');

  const { artifact_id: id } = artifact!;
  const change = { base_revision: 1, source: 'Theirs.' };
  show(await chatArtifactsApi.updateProfileChatArtifact(id, change));
  await expect.element(editor).toHaveTextContent('Mine.');
  expect(ask).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(page.getByRole('document')).toHaveTextContent('Theirs.');
});
