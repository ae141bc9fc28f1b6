/**
 * Returns the pasted images. Returns none if there is also text, because a spreadsheet copies its cells both as text
 * and as an image.
 */
export function copiedPictures(copied: DataTransfer): File[] {
  const pictures = [...copied.files].filter(({ type }) => type.startsWith('image/'));
  if (pictures.length === 0) return [];
  const { body } = new DOMParser().parseFromString(copied.getData('text/html'), 'text/html');
  return body.textContent.trim() === '' ? pictures : [];
}
