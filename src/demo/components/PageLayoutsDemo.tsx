/*
 * Shows or hides a sample page, built from the shared page components, inside a section of the
 * demo. The open flag decides whether the sample exists at all, and a text field in it feeds a
 * notice just below.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';

/** Shows a sample page in the layout of the public pages. */
export function PageLayoutsDemo() {
  const { t } = useTranslation();
  // Two buttons change this flag: the one in the section header toggles it, and the one inside the
  // sample only closes it.
  const [open, setOpen] = useState(false);
  // Held here, outside the part that is removed on close, so typed text is still there when the
  // sample opens again. When the field is emptied, the notice shows the placeholder text, because
  // an empty string is falsy.
  const [name, setName] = useState('Vorlane');
  return (
    <PageSection
      title={t('ui2.pageLayouts')}
      action={
        <Button variant="secondary" aria-expanded={open} onClick={() => setOpen(!open)}>
          {open ? t('common.close') : t('common.view')}
        </Button>
      }
    >
      {open && (
        <div className="rounded-lg border border-line">
          <PublicPageShell
            embedded
            actions={
              <Button size="sm" onClick={() => setOpen(false)}>
                {t('common.close')}
              </Button>
            }
          >
            <PageFrame width="read">
              <PageHeader title={t('nav.settings')} description={t('ui2.sectionHint')} />
              <PageSection title={t('login.username')}>
                <TextField
                  aria-label={t('login.username')}
                  value={name}
                  onChange={(event) => setName(event.target.value)}
                />
              </PageSection>
              <Notice>{name || t('login.usernamePlaceholder')}</Notice>
            </PageFrame>
          </PublicPageShell>
        </div>
      )}
    </PageSection>
  );
}
