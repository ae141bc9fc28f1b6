/*
 * Renders specimens of a resizable list panel, several dropdown menus and the two language
 * controls. The panel keeps its width and selected row in its own state, while the radio menus
 * take their value and setter from Interactive through a render function. Both the panel and the
 * first menu read the same sample titles.
 */
import { useState } from 'react';
import { clamp } from '#base/clamp.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { EllipsisIcon, MicIcon, PencilIcon, ShareIcon, Trash2Icon } from '#ui/icons/icons.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { LanguageSwitcher } from '#ui/page/LanguageSwitcher.tsx';
import { Example, Interactive, Specimens } from './Specimens.tsx';

/**
 * The titles act as React keys and as the selection value, so they must differ from each other:
 * two equal titles would both show as selected. The last one is much longer than the others, which
 * shows how a row copes with little width. The first one is also the label of the first dropdown
 * menu.
 */
const records = ['本周产品讨论', '导入的访谈录音', '与设计团队一起回顾第三季度的用户反馈和路线图'];

/**
 * Lays the list and its drag handle in one relatively positioned card whose inline width comes
 * from state. The meta text is built from the row index, so index 0 gives 01:24 and index 2 gives
 * 03:24; only the row at index 1 gets a description.
 */
function ResizablePanel() {
  const { t } = useTranslation();
  // The starting width in pixels. The reset handler repeats the same 280, so the two must change
  // together, and the number must stay between the bounds because reset does not clamp.
  const [width, setWidth] = useState(280);
  const [selected, setSelected] = useState(records[0]);
  // These limits go to the handle as min and max, and also clamp each width it asks for. A wanted
  // width of 400 is stored as 340, and 150 is stored as 200. On a narrow parent, max-w-full can
  // still draw the card smaller than the stored width.
  const bounds = { min: 200, max: 340 };
  return (
    <div className="vl-card relative max-w-full p-2" style={{ width }}>
      <List label="最近">
        {records.map((title, index) => (
          <ListRow
            key={title}
            leading={<MicIcon size={16} />}
            title={title}
            description={index === 1 ? t('ui2.sectionHint') : undefined}
            meta={`0${index + 1}:24`}
            selected={title === selected}
            onOpen={() => setSelected(title)}
          />
        ))}
      </List>
      <ResizeHandle
        edge="end"
        width={width}
        {...bounds}
        label="调整宽度"
        onResize={(wanted) => setWidth(clamp(wanted, bounds.min, bounds.max))}
        onReset={() => setWidth(280)}
      />
    </div>
  );
}

/**
 * The items of the first menu have no select handler, so choosing one changes no state here. The
 * dot and check menus are made by one loop, each with its own Interactive that starts at all; a
 * choice in one therefore leaves the other as it is. The saved option is disabled in both.
 */
export function MenuSpecimens() {
  const { t } = useTranslation();
  return (
    <>
      <Specimens name="List, ListRow, ResizeHandle">
        <ResizablePanel />
      </Specimens>
      <Specimens name="DropdownMenu">
        <DropdownMenu.Root>
          <DropdownMenu.Trigger>
            <Button variant="secondary">
              <EllipsisIcon size={16} />
              {t('common.edit')}
            </Button>
          </DropdownMenu.Trigger>
          <DropdownMenu.Content>
            <DropdownMenu.Label>{records[0]}</DropdownMenu.Label>
            <DropdownMenu.Item>
              <PencilIcon />
              {t('common.edit')}
            </DropdownMenu.Item>
            <DropdownMenu.Sub>
              <DropdownMenu.SubTrigger>
                <ShareIcon />
                {t('common.share')}
              </DropdownMenu.SubTrigger>
              <DropdownMenu.SubContent>
                <DropdownMenu.Item>{t('common.copyImage')}</DropdownMenu.Item>
                <DropdownMenu.Item disabled>{t('common.downloadImage')}</DropdownMenu.Item>
              </DropdownMenu.SubContent>
            </DropdownMenu.Sub>
            <DropdownMenu.Separator />
            <DropdownMenu.Item danger>
              <Trash2Icon />
              {t('common.delete')}
            </DropdownMenu.Item>
          </DropdownMenu.Content>
        </DropdownMenu.Root>
        {(['dot', 'check'] as const).map((mark) => (
          <Interactive key={mark} initial="all">
            {(value, onValueChange) => (
              <DropdownMenu.Root>
                <DropdownMenu.Trigger>
                  <Button variant="outline">mark=&quot;{mark}&quot;</Button>
                </DropdownMenu.Trigger>
                <DropdownMenu.Content>
                  <DropdownMenu.RadioGroup {...{ value, onValueChange }}>
                    <DropdownMenu.RadioItem mark={mark} value="all">
                      {t('common.all')}
                    </DropdownMenu.RadioItem>
                    <DropdownMenu.RadioItem mark={mark} value="done">
                      {t('common.done')}
                    </DropdownMenu.RadioItem>
                    <DropdownMenu.RadioItem mark={mark} value="saved" disabled>
                      {t('common.saved')}
                    </DropdownMenu.RadioItem>
                  </DropdownMenu.RadioGroup>
                </DropdownMenu.Content>
              </DropdownMenu.Root>
            )}
          </Interactive>
        ))}
      </Specimens>
      <Specimens name="LanguageMenu, LanguageSwitcher">
        <Example>
          <LanguageMenu />
        </Example>
        <Example>
          <LanguageSwitcher />
        </Example>
      </Specimens>
    </>
  );
}
