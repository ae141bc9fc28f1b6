import { createSerialQueue } from '#base/createSerialQueue.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { HotwordRecord } from '#models/speakers/hotword.ts';
import {
  errorCode,
  ignoreNotFound,
  isNotFoundError,
  isUnknownCall,
} from '#transport/failures/errors.ts';
import { useOwnList } from '#ui/status/useOwnList.ts';
import { useSavingInTurn } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { hotwordsApi } from './api.ts';
import { mergeHotwordsByPhrase } from './hotwordPhrases.ts';

const changes = createSerialQueue();

/** Returns the user's hotwords and the functions that change them, one change after the other. */
export function useHotwords() {
  const { t } = useTranslation();
  const showToast = useToast();
  const save = useSavingInTurn(changes);
  const ownList = useOwnList(
    () => hotwordsApi.listHotwords(),
    ({ hotword_id }) => hotword_id,
  );
  const { list: hotwords, change: show, put, drop } = ownList;
  const { error, reload } = hotwords;

  /**
   * Saves a change, and resolves to whether it was saved. If another device has changed or deleted the hotword, reloads
   * the list instead.
   */
  async function saveUnlessStale(change: () => Promise<void>): Promise<boolean> {
    let isStale = false;
    const isDone = await save(async () => {
      try {
        await change();
      } catch (failure) {
        isStale = isNotFoundError(failure) || errorCode(failure) === 'USER_HOTWORD_ETAG_MISMATCH';
        if (!isStale) throw failure;
        showToast(t('settings.hotwordConflict'), 'info');
        await reload();
      }
    });
    return isDone && !isStale;
  }

  return {
    hotwords,
    isOffered: !isUnknownCall(error),

    add: (phrase: string): Promise<boolean> =>
      save(async () => {
        put(await hotwordsApi.createHotword(phrase));
        showToast(t('common.saved'), 'success');
      }),

    rename: ({ hotword_id, etag }: HotwordRecord, phrase: string): Promise<boolean> =>
      saveUnlessStale(async () => {
        put(await hotwordsApi.updateHotword(hotword_id, phrase, etag));
        showToast(t('common.saved'), 'success');
      }),

    remove: ({ hotword_id, etag }: HotwordRecord): Promise<boolean> =>
      saveUnlessStale(async () => {
        await hotwordsApi.deleteHotword(hotword_id, etag).catch(ignoreNotFound);
        drop(hotword_id);
      }),

    /** Adds the hotwords that were created from accepted suggestions to the list. */
    take: (added: HotwordRecord[]): void => show((items) => mergeHotwordsByPhrase(items, added)),
  };
}
