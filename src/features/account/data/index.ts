// For the data and screens of other features, and for the server. No screen loads with it.

export { type DeviceSession, devicesApiProvider } from './devices-api.ts';
export { ownLanguageProvider } from './own-language.ts';
