import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { AnswerText } from './AnswerText.tsx';

test('a long line of code leaves the text around it in its column', async () => {
  const text = `${'Words and words. '.repeat(20)}\n\n\`\`\`\n${'wide '.repeat(100)}\n\`\`\``;
  renderElement(
    <MemoryRouter>
      <div className="grid" style={{ width: 320 }}>
        <AnswerText message={{ text }} onOpenReference={() => undefined} />
      </div>
    </MemoryRouter>,
  );
  const words = page.getByText('Words and words.', { exact: false }).last();
  await expect.element(words).toBeVisible();
  await expect.poll(() => words.element().getBoundingClientRect().width).toBeLessThan(330);
});
