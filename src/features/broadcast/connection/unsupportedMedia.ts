/** Nothing that the service offers can be played here. */
export class UnsupportedMediaError extends Error {
  override name = 'UnsupportedMediaError';

  constructor() {
    super('This browser does not support the available live media');
  }
}
