import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { Form } from '#ui/form/Form.tsx';
import type { Enrollment } from './useEnrollmentSlots.ts';

interface VoiceprintEnrollmentConfirmProps {
  enrollment: Pick<Enrollment, 'isConfirmed' | 'confirm' | 'busy' | 'commit'>;
  /** By which a button elsewhere saves the voiceprint. */
  formId?: string;
}

/** Has the user say that the samples are of one person, before a voiceprint is made of them. */
export function VoiceprintEnrollmentConfirm({
  enrollment: { isConfirmed, confirm, busy, commit },
  formId,
}: VoiceprintEnrollmentConfirmProps) {
  const { t } = useTranslation();
  const save = () =>
    commit().then(
      () => true,
      () => false,
    );
  return (
    <Form id={formId} className="grid gap-4" onSubmit={async () => isConfirmed && !busy && save()}>
      <Checkbox checked={isConfirmed} disabled={busy} onChange={confirm}>
        {t('voiceprintEnrollment.confirm')}
      </Checkbox>
      {!formId && (
        <Button type="submit" className="w-full" loading={busy} disabled={!isConfirmed}>
          {t('voiceprintEnrollment.commit')}
        </Button>
      )}
    </Form>
  );
}
