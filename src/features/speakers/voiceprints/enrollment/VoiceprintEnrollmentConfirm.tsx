import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { Form } from '#ui/form/Form.tsx';
import type { Enrollment } from './useEnrollmentSlots.ts';

interface VoiceprintEnrollmentConfirmProps {
  enrollment: Pick<Enrollment, 'isConfirmed' | 'confirm' | 'busy' | 'commit'>;
  /** Id of the form, for a submit button outside this component. */
  formId?: string;
}

/** Asks the user to confirm that all samples are from the same person before the voiceprint is created. */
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
