import { readFileSync } from 'node:fs';
import { expect, type Page } from '@playwright/test';
import { samplePassword } from '../../service/sample/password.ts';
import type { TextsAt } from '../../src/i18n/keys.ts';
import type { LanguageCode } from '../../src/i18n/supportedLanguages.ts';
import type { JourneyService } from './service.ts';

type Texts = TextsAt<'login'>;
type Text = keyof Texts;

const textsOf = (language: LanguageCode) =>
  JSON.parse(readFileSync(`locales/${language}.json`, 'utf8')).login as Texts;

/** Uses the sign-in page in the given language, like a user. */
export class SignInPage {
  #texts: Texts;

  constructor(
    private readonly page: Page,
    private readonly service: JourneyService,
    language: LanguageCode = 'en',
  ) {
    this.#texts = textsOf(language);
  }

  field = (label: Text) => this.page.getByLabel(this.#texts[label], { exact: true });

  button = (name: Text) => this.page.getByRole('button', { name: this.#texts[name], exact: true });

  choose = (way: 'passwordSignIn' | 'smsCodeSignIn') =>
    this.page.getByRole('tab', { name: this.#texts[way] }).click();

  /** Fills in the fields with these labels, in the given order, because a field may depend on an earlier one. */
  async fill(values: Partial<Record<Text, string>>) {
    for (const [label, value] of Object.entries(values))
      await this.field(label as Text).fill(value);
  }

  async agree() {
    const boxes = this.page.getByRole('checkbox');
    // `all` doesn't wait until the page is rendered.
    await boxes.first().waitFor();
    for (const box of await boxes.all()) await box.check();
  }

  /** Fills in the form for a sign-in with a password, but doesn't submit it. */
  async enterPassword(contact = 'sam@example.com', password = samplePassword) {
    await this.choose('passwordSignIn');
    await this.fill({ identifierLabel: contact, password });
    await this.agree();
  }

  async signIn(contact?: string, password?: string) {
    await this.enterPassword(contact, password);
    await this.button('signIn').click();
  }

  /** Requests a verification code, and enters the code that the service has sent. */
  async proveContact(contact: string) {
    await this.fill({ identifierLabel: contact });
    await this.agree();
    const sentBefore = (await this.service.codes()).length;
    await this.button('sendCode').click();
    await expect.poll(this.service.codes).toHaveLength(sentBefore + 1);
    await this.fill({ code: (await this.service.codes()).at(-1)!.code });
  }
}
