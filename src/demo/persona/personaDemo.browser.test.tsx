/*
 * Runs the whole demo page in a browser and follows three visits: answering the questions,
 * browsing the gallery, and editing the graph of people. The tests find elements by their Chinese
 * texts and roles, so a changed label can break them.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { keepToasts } from '#base/testing/keepToasts.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { setLanguage } from '#i18n/languages.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import PersonaDemoPage from '../PersonaDemoPage.tsx';
import { useDemoSignupStore } from '../onboarding/signupStore.ts';

/**
 * Exact, because a name would otherwise also match longer names that contain it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const tab = (name: string) => page.getByRole('tab', { name, exact: true });

async function open() {
  // Comes before rendering, since the queries expect Chinese texts.
  await setLanguage('zh');
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <PersonaDemoPage />
      </ToastProvider>
    </MemoryRouter>,
  );
}

test('begins with the questions if this was requested, and lets the visitor answer them again', async () => {
  // The request has to be in the store before the page is rendered, as the test expects the
  // questions at once.
  useDemoSignupStore.getState().requestColdStart();
  await open();
  const first = page.getByRole('slider').first();
  await expect.element(first).toHaveAttribute('aria-valuetext', '居中');
  // Focus is set by script because a click on a slider could already change its value.
  (first.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowLeft}');
  await expect.element(first).toHaveAttribute('aria-valuetext', '比较偏向：一个人按自己的节奏');
  await button('下一步').click();
  await button('自定义').click();
  await expect.element(button('生成我的画像')).toBeDisabled();
  await page.getByRole('textbox', { name: '自定义目标' }).fill('唱歌');
  // Leaving the tab and coming back must not lose the typed goal, or the button would be disabled
  // again.
  await tab('行动').click();
  await tab('总览').click();
  await button('生成我的画像').click();
  // Only the first answer was moved, to the left. The other four are in the middle, which counts
  // as right, so the poles are I, N, T, J and A.
  await expect.element(page.getByRole('heading', { name: '深不可测的蓝图筑造者' })).toBeVisible();
  await button('进入我的画像').click();

  await tab('行动').click();
  await expect.element(page.getByText('为“唱歌”定下第一步')).toBeVisible();
  await button('重新作答').click();
  await expect.element(button('唱歌')).toHaveAttribute('aria-pressed', 'true');
  await tab('冷启动').click();
  await expect.element(button('生成画像')).toBeVisible();
  expect(useDemoSignupStore.getState().isColdStartRequested).toBe(false);
});

test('shows the profile of the persona that is selected in the gallery', async () => {
  await open();
  await button('分享画像').click();
  await expect.element(page.getByText('还没有画像可以分享')).toBeVisible();
  await tab('有数据').click();
  // A pattern, so that the name of the button may contain more than the code.
  await page.getByRole('button', { name: /ESFPA/ }).click();
  await expect.element(page.getByRole('heading', { name: '温暖可靠的问题终结者' })).toBeVisible();
  await button('下一个角色').click();
  await expect.element(page.getByRole('heading', { name: '深不可测的知识架构师' })).toBeVisible();

  await button('温柔细腻 · 狐狸 / 小鹿').click();
  await button('水粉插画').click();
  const pictures = page
    .getByRole('region', { name: '32 型图鉴' })
    .element()
    .querySelectorAll('img');
  expect(pictures).toHaveLength(8);
  expect(pictures[0]!.getAttribute('src')).toBe('/images/persona/gouache/INFJM.webp');
});

test('undoing a deletion restores the person and all relations', async () => {
  // The undo button is needed after two changes of tab, so its toast has to last that long.
  keepToasts();
  await open();
  await tab('有数据').click();
  await tab('人物').click();
  await expect.element(button('移除与周可的关系')).toBeVisible();
  await button('删除').click();
  await expect.element(page.getByText('全部 · 21')).toBeVisible();
  // The same count after a visit to another tab shows that the deletion was kept.
  await tab('洞察').click();
  await tab('人物').click();
  await expect.element(page.getByText('全部 · 21')).toBeVisible();
  await button('撤销').click();
  await expect.element(button('移除与周可的关系')).toBeVisible();

  await button('合并').click();
  // In the detail, the merge chip and the row of the related person are both buttons with this
  // name, and the chip comes first.
  await page.getByRole('button', { name: '周可', exact: true }).first().click();
  await expect.element(page.getByText('也叫 季明')).toBeVisible();
  // Both merged people knew this person. The locator must match a single button, so a duplicate
  // relation would fail here.
  await expect.element(button('移除与何亦舟的关系')).toBeVisible();
});
