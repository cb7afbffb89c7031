/**
 * The paths of the member's own pages, all under `/me`.
 */
export const profilePath = '/me';
export const changePhonePath = '/me/phone';
export const ownDevicesPath = '/me/devices';
