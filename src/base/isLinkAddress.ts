/** Whether a link may lead there: to a page, or to somebody who is written to or called. Others could run something. */
export const isLinkAddress = (address: string): boolean => /^(https?|mailto|tel):/i.test(address);
