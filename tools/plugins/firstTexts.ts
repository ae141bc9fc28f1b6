import { firstTexts } from '#i18n/languages.ts';

// Let each test begin with its texts, as the application does.
await firstTexts;
