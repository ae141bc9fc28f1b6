/*
 * Shows the ways to share a conference and, for organizers, lets them replace or reset the
 * background of its poster. Choosing a usable file switches the sheet from the overview to the
 * crop view, which hands back the cut picture. That picture is uploaded first, and then its
 * address is stored through `onSavePoster`. A successful save leads back to the overview.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { readConferencePosterUrl } from '../guests/posterUrl.ts';
import { PosterBackground } from './PosterBackground.tsx';
import { PosterCrop } from './PosterCrop.tsx';
import { SharedConference } from './SharedConference.tsx';
import './sharing.css';

export interface SharedConferenceProps {
  conference: ConferenceRecord;
  disabled?: boolean;
  /** Stores another background for the poster, or the default for an empty address. Set only for organizers. */
  onSavePoster?: (address: string) => Promise<boolean>;
}

interface ConferenceShareSheetProps extends SharedConferenceProps {
  open: boolean;
  onClose: () => void;
}

/** Shows the sheet for sharing a conference. Organizers can also choose the background of its poster there. */
export function ConferenceShareSheet({
  conference,
  disabled = false,
  onSavePoster,
  open,
  onClose,
}: ConferenceShareSheetProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const { saving, save } = useSaving();
  // The file being cropped. While it is set, the crop view replaces the overview.
  const [picked, setPicked] = useState<File>();
  // Whether the last chosen file was unusable.
  const [isRefused, setRefused] = useState(false);

  const { name, description } = conference;
  const posterAddress = readConferencePosterUrl(description);
  /** The address that was just saved. Used until the conference's description contains the new address. */
  const [saved, setSaved] = useState({ description, address: posterAddress });
  // The saved address counts only while the description is the one from the time of saving. After
  // a reset, for example, the saved address is empty and hides the old background, although the
  // description still names it. Once the description changes, its own address is used again.
  const posterUrl = saved.description === description ? saved.address : posterAddress;

  // Stores the given picture, or goes back to the default background if called without one.
  const savePoster = (picture?: File) =>
    save(async () => {
      const address = picture
        ? (await momentAssetsApi.uploadMomentAsset(picture, 'image')).uri
        : '';
      // `onSavePoster` is set here, because both ways to this point start in the section that is
      // shown only with it. If it returns false, nothing changes, so the user can try again from
      // the same view.
      if (!(await onSavePoster!(address))) return;
      setSaved({ description, address });
      setPicked(undefined);
      toast(t('conference.sharing.saved'), 'success');
    }, t('conference.sharing.saveFailed'));

  // Receives no file if the chosen one can't be used. Then the error appears in the overview,
  // while a usable file clears it and opens the crop view.
  function pick(file?: File): void {
    setRefused(file === undefined);
    setPicked(file);
  }
  function close(): void {
    // Stay open during a save, so that its result arrives in the view where it began.
    if (saving) return;
    // The sheet can stay mounted after closing, so clear its state here. Otherwise it would open
    // again with the old picture or error.
    setRefused(false);
    setPicked(undefined);
    onClose();
  }

  return (
    <FloatingSheet
      open={open}
      title={
        <>
          {t('conference.sharing.title')}
          <small className="block text-sm font-normal text-muted">{name}</small>
        </>
      }
      width={picked ? 560 : 880}
      closeOnBackdrop={!saving}
      onClose={close}
    >
      {picked ? (
        <PosterCrop
          file={picked}
          saving={saving}
          onCancel={() => setPicked(undefined)}
          onSave={savePoster}
        />
      ) : (
        <div className="grid gap-5">
          <SharedConference conference={conference} posterUrl={posterUrl} disabled={saving} />
          {isRefused && <ErrorNotice message={t('conference.sharing.invalidImage')} />}
          {onSavePoster && (
            <PosterBackground
              hasOwn={posterUrl !== ''}
              disabled={disabled}
              saving={saving}
              onPick={pick}
              onReset={() => void savePoster()}
            />
          )}
        </div>
      )}
    </FloatingSheet>
  );
}
