export const messagesToSendPath = '/cases/to-send';
export const smsGatewayPath = '/settings/sms';
