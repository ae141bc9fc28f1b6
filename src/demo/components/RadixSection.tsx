/*
 * Arranges specimens of tabs, menus and a dialog within one demo section. The tabs and the dialog
 * are given no state from here: they start from default values and manage themselves, and the
 * menus come ready-made from MenuSpecimens.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Tabs } from '#ui/base/Tabs.tsx';
import { Dialog } from '#ui/common/Dialog.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { CalendarIcon } from '#ui/icons/icons.ts';
import { DemoSection } from './DemoSection.tsx';
import { MenuSpecimens } from './MenuSpecimens.tsx';
import { Specimens } from './Specimens.tsx';

export function RadixSection() {
  const { t } = useTranslation();
  // The default value all matches the first trigger and its panel, so that panel shows at first.
  // The saved panel is marked keepMounted to stay in the document while another tab is active. The
  // done trigger is disabled and has no panel to go with it. In the dialog, cancel and save are
  // both wrapped in Dialog.Close, so either one just closes it, and the text typed in the field is
  // not read. The asChild prop passes the open or close behaviour to the Button instead of adding
  // another button around it.
  return (
    <DemoSection id="radix" hint="会议页面自己排布的窗口与标签页。">
      <Specimens name="Tabs">
        <Tabs.Root defaultValue="all" className="w-full">
          <Tabs.List aria-label="会议">
            <Tabs.Trigger value="all">{t('common.all')}</Tabs.Trigger>
            <Tabs.Trigger value="saved">{t('common.saved')}</Tabs.Trigger>
            <Tabs.Trigger value="done" disabled>
              {t('common.done')}
            </Tabs.Trigger>
          </Tabs.List>
          <Tabs.Content value="all" className="py-4">
            {t('ui2.sectionHint')}
          </Tabs.Content>
          <Tabs.Content value="saved" keepMounted>
            <EmptyState compact icon={CalendarIcon} title="还没有收藏的会议" />
          </Tabs.Content>
        </Tabs.Root>
      </Specimens>
      <MenuSpecimens />
      <Specimens name="Dialog">
        <Dialog.Root>
          <Dialog.Trigger asChild>
            <Button variant="secondary">Dialog</Button>
          </Dialog.Trigger>
          <Dialog.Content>
            <Dialog.Header>
              <Dialog.Title>{t('ui2.appearance')}</Dialog.Title>
              <Dialog.Description>{t('ui2.sectionHint')}</Dialog.Description>
            </Dialog.Header>
            <Dialog.Body>
              <TextField label={t('login.username')} />
            </Dialog.Body>
            <Dialog.Footer>
              <Dialog.Close asChild>
                <Button variant="secondary">{t('common.cancel')}</Button>
              </Dialog.Close>
              <Dialog.Close asChild>
                <Button>{t('common.save')}</Button>
              </Dialog.Close>
            </Dialog.Footer>
          </Dialog.Content>
        </Dialog.Root>
      </Specimens>
    </DemoSection>
  );
}
