/*
 * Takes a friend's code through two steps: a preview of the offer, then the redemption with the
 * token of that preview. Before the request goes out, token and key are stored as a pending
 * redemption. While one is pending, the card shows a retry button in place of the form. Success,
 * or a refusal because the preview no longer applies, clears it; after other failures it stays, so
 * that the user can repeat the same request.
 */
import { useState } from 'react';
import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { visibleText } from '#base/visibleText.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorBody } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { referralApi } from './api.ts';
import type { ReferralPreview } from './calls.ts';
import { pendingRedemptionOf } from './pendingRedemption.ts';
import { ReferralOfferRules } from './ReferralOfferRules.tsx';

/** Whether the service has refused a redemption because its preview no longer applies. */
function isPreviewOver(failure: unknown): boolean {
  // A failure without such a body, for example a lost connection, gives undefined here and counts
  // as an ordinary failure. The flag is compared with the string "true", whereas a blocker counts
  // with whatever value it has.
  const metadata = errorBody(failure)?.metadata;
  return (
    isRecord(metadata) &&
    (metadata.referral_preview_required === 'true' || metadata.referral_blocker !== undefined)
  );
}

interface RedeemCardProps {
  userId: number;
  /** Whether the service accepts codes at the moment. */
  accepting: boolean;
  /**
   * Called after the pending redemption has been cleared.
   */
  onRedeemed: () => void;
  /** Called if the offer has changed since the page was loaded. */
  onOutdated: () => void;
}

/** Lets the user redeem the code of a friend after a preview of the benefits. */
export function RedeemCard({ userId, accepting, onRedeemed, onOutdated }: RedeemCardProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const { saving, save } = useSaving();
  const stored = pendingRedemptionOf(userId);
  const [typed, setTyped] = useState('');
  // The request and the preview button use this text, while the field goes on showing what was
  // typed.
  const code = visibleText(typed);
  const [preview, setPreview] = useState<ReferralPreview>();
  // `stored.read` is passed uncalled, so React runs it once, at mounting. A change of `userId`
  // alone wouldn't read it again; the page gives the card a key per user for this.
  const [pending, setPending] = useState(stored.read);

  async function loadPreview(): Promise<boolean> {
    if (!code) return false;
    // The sheet opens when the preview arrives, because it is open whenever `preview` is set. If
    // the request fails, `setPreview` isn't reached.
    return save(
      async () => setPreview(await referralApi.previewReferralCode(code)),
      t('invitation.referral.failed'),
    );
  }

  function forget(): void {
    stored.remove();
    setPending(undefined);
    setPreview(undefined);
  }

  async function redeem(): Promise<void> {
    // A pending redemption goes first, so a retry sends the same token and key as the first
    // attempt. A new key is made when the user confirms a fresh preview.
    const redemption = pending ?? (preview && { token: preview.token, key: randomUuid() });
    if (!redemption) return;
    const redeemed = await save(
      async () => {
        // Store it before the request. If the card goes away before the answer arrives, the next
        // one to mount finds the redemption and offers the retry.
        stored.keep(redemption);
        setPending(redemption);
        // Close the preview, so that the card shows the result.
        setPreview(undefined);
        await referralApi.redeemReferralCode(redemption.token, redemption.key);
      },
      (failure) => {
        // The outcome may be unknown here, so keep the pending redemption for a retry.
        if (!isPreviewOver(failure)) return t('invitation.referral.failed');
        // The token is of no more use, so return to the form, where the typed code is still in
        // place for a new preview.
        forget();
        onOutdated();
        return t('invitation.referral.changed');
      },
    );
    // The failure callback above has already done what is needed.
    if (!redeemed) return;
    forget();
    setTyped('');
    toast(t('invitation.referral.success'), 'success');
    onRedeemed();
  }

  // Blockers are numbers that form part of the text key. One without a text of its own falls back
  // to the general "unavailable" text.
  const blockerText = (blocker: number) =>
    t(`invitation.referral.blocked.${blocker}`, {
      defaultValue: t('invitation.referral.unavailable'),
    });
  const retry = (
    <Button loading={saving} onClick={() => void redeem()}>
      {t('invitation.referral.retry')}
    </Button>
  );

  // The form and the retry notice exclude each other, so no second code can be entered while a
  // redemption is pending. The sheet lists each blocker of the preview, and its confirm button is
  // there only if the preview is eligible; otherwise the user can just cancel.
  return (
    <section className="vl-card grid gap-4 p-6">
      <h2 className="text-base font-semibold">{t('invitation.referral.redeem')}</h2>
      {pending ? (
        <Notice tone="accent" action={retry}>
          {t('invitation.referral.pending')}
        </Notice>
      ) : (
        <Form className="flex flex-wrap items-end gap-3" onSubmit={loadPreview}>
          <div className="min-w-0 flex-1 basis-[12rem]">
            <TextField
              label={t('invitation.referral.input')}
              autoComplete="off"
              maxLength={64}
              disabled={!accepting}
              // Use `readOnly`, because a disabled field would lose the focus.
              readOnly={saving}
              value={typed}
              onChange={(event) => setTyped(event.target.value)}
            />
          </div>
          <Button type="submit" loading={saving} disabled={!accepting || !code}>
            {t('invitation.referral.preview')}
          </Button>
        </Form>
      )}
      <FloatingSheet
        open={preview !== undefined}
        title={t('invitation.referral.preview')}
        onClose={() => {
          // Ignore attempts to close the sheet while a request runs, in line with the disabled
          // cancel button.
          if (!saving) setPreview(undefined);
        }}
      >
        {preview && (
          <div className="grid gap-4 text-sm">
            {preview.offer && <ReferralOfferRules offer={preview.offer} />}
            {preview.blockers.map((blocker) => (
              <Notice key={blocker} tone="warn">
                {blockerText(blocker)}
              </Notice>
            ))}
            <p className="text-muted">{t('invitation.referral.check')}</p>
            <div className="flex flex-wrap justify-end gap-2">
              <Button variant="secondary" disabled={saving} onClick={() => setPreview(undefined)}>
                {t('invitation.referral.cancel')}
              </Button>
              {preview.eligible && (
                <Button loading={saving} onClick={() => void redeem()}>
                  {t('invitation.referral.confirm')}
                </Button>
              )}
            </div>
          </div>
        )}
      </FloatingSheet>
    </section>
  );
}
