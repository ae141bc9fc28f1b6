import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { MicIcon, UploadIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

interface SampleSourceSheetProps {
  open: boolean;
  /** Whether the sample is for an existing voiceprint. */
  isAddition: boolean;
  onRecord: () => void;
  onUpload: (file: File) => void;
  onClose: () => void;
}

/** Asks whether to record a voice sample or to upload an audio file. */
export function SampleSourceSheet({
  open,
  isAddition,
  onRecord,
  onUpload,
  onClose,
}: SampleSourceSheetProps) {
  const { t } = useTranslation();
  const picker = useRef<HTMLInputElement>(null);
  const look = 'h-auto flex-col gap-2 py-5';
  return (
    <FloatingSheet
      open={open}
      onClose={onClose}
      title={t(isAddition ? 'settings.vpAddSample' : 'settings.vpCreate')}
      width="min(26rem, 100%)"
    >
      <div className="grid grid-cols-2 gap-3">
        <Button variant="outline" className={look} onClick={onRecord}>
          <MicIcon size={22} />
          {t('settings.addVoiceprint')}
        </Button>
        <Button variant="outline" className={look} onClick={() => picker.current!.click()}>
          <UploadIcon size={22} />
          {t('settings.vpUploadAudio')}
        </Button>
        <input
          ref={picker}
          type="file"
          accept="audio/*"
          hidden
          aria-label={t('settings.vpUploadAudio')}
          onChange={({ target }) => {
            const [file] = target.files ?? [];
            // Reset the input, so that the user can choose the same file again.
            target.value = '';
            if (file) onUpload(file);
          }}
        />
      </div>
    </FloatingSheet>
  );
}
