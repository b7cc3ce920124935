import type { PublishService } from "./contracts";

export const publishZeroconfService: PublishService = () => null;
