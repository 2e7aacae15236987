#include "game/avatar/rig/AvatarLayerConfiguration.h"

namespace Halvo {

static const std::vector<std::string>& MovingParts(char side) {
  static const auto parts = [](std::string prefix) {
    std::vector<std::string> names;
    for (const char* part : {"head", "body", "rightArmUpper", "rightArmLower", "rightHand", "leftArmUpper",
                             "leftArmLower", "leftHand", "rightLeg", "leftLeg"}) {
      names.push_back(prefix + part);
    }
    names.push_back("f_shadow");  // both rigs share the shadow
    return names;
  };
  static const std::vector<std::string> front = parts("f_"), back = parts("b_");
  return side == 'f' ? front : back;
}

AvatarFrontLayerConfiguration::AvatarFrontLayerConfiguration() {
  _type = "front";
  _actionLayer = MovingParts('f');
  _childPartDic = {{"f_head", {"f_frontHairs", "f_backHairs", "f_headOutOutFront"}},
                   {"f_body", {"f_allbodyOutFront", "f_bodyOutFront", "f_bodyOutBack", "f_bodyOutOutBack"}},
                   {"f_rightHand", {"f_umbrellaOut", "f_rightHandOutFront", "f_rightHandOutBack"}}};
  _list = {{"f_shadow"},
           {"f_shadow_tex", {}, "f_shadow/"},
           {"f_umbrellaOut", {-0.1535f, 0.261f}},
           {"f_umbrellaOut_tex", {}, "f_umbrellaOut/"},
           {"f_umbrella", {}, "f_umbrellaOut/"},
           {"f_layerBack"},
           {"f_layerBack_tex", {}, "f_layerBack/"},
           {"f_bodyOutOutBack"},
           {"f_bodyOutOutBack_tex", {}, "f_bodyOutOutBack/"},
           {"f_backHairs", {0, 0.432f}},
           {"f_backHairBack", {}, "f_backHairs/"},
           {"f_backHair", {}, "f_backHairs/"},
           {"f_bodyOutBack", {0.0125f, 0.2925f}},
           {"f_bodyOutBack_tex", {}, "f_bodyOutBack/"},
           {"f_rightArmUpper", {-0.0285f, 0.4245f}},
           {"f_rightArmUpper_tex", {}, "f_rightArmUpper/"},
           {"f_rightArmLower", {-0.114f, 0.336f}},
           {"f_rightArmLower_tex", {}, "f_rightArmLower/"},
           {"f_rightHandOutBack", {-0.1535f, 0.261f}},
           {"f_rightHandOutBack_tex", {}, "f_rightHandOutBack/"},
           {"f_rightHand", {-0.1535f, 0.261f}},
           {"f_rightHand_tex", {}, "f_rightHand/"},
           {"f_rightHand_opt", {}, "f_rightHand/"},
           {"f_rightHandOutFront"},
           {"f_rightHandOutFront_tex", {}, "f_rightHandOutFront/"},
           {"f_rightLeg", {-0.0515f, 0.1985f}},
           {"f_rightLeg_tex", {}, "f_rightLeg/"},
           {"f_body", {0.0125f, 0.2925f}},
           {"f_body_tex", {-0.105f, 0.1535f}, "f_body/"},
           {"f_leftLeg", {0.0725f, 0.1915f}},
           {"f_leftLeg_tex", {}, "f_leftLeg/"},
           {"f_bodyOutFront", {0.0125f, 0.2925f}},
           {"f_bodyOutFront_tex", {}, "f_bodyOutFront/"},
           {"f_bodyOutFront_opt", {}, "f_bodyOutFront/"},
           {"f_head", {0, 0.432f}},
           {"f_head_tex", {}, "f_head/"},
           {"f_rightEar", {}, "f_head/"},
           {"f_rightEaring", {-0.278f, 0.177f}, "f_head/"},
           {"f_face", {}, "f_head/"},
           {"f_underfacepaint", {}, "f_head/"},
           {"f_mole1", {}, "f_head/"},
           {"f_mole2", {}, "f_head/"},
           {"f_option", {}, "f_head/"},
           {"f_cheek", {}, "f_head/"},
           {"f_middleHair", {}, "f_head/"},
           {"f_leftEar", {}, "f_head/"},
           {"f_leftEaring", {0.253f, 0.088f}, "f_head/"},
           {"f_mouth", {}, "f_head/"},
           {"f_mouth_he", {}, "f_head/"},
           {"f_mouth_smile", {}, "f_head/"},
           {"f_mouth_open", {}, "f_head/"},
           {"f_mouth_close", {}, "f_head/"},
           {"f_eye", {}, "f_head/"},
           {"f_eye_close_up", {}, "f_head/"},
           {"f_eye_close_down", {}, "f_head/"},
           {"f_beard", {}, "f_head/"},
           {"f_nose", {}, "f_head/"},
           {"f_eyebrow", {}, "f_head/"},
           {"f_eyebrow_angry", {}, "f_head/"},
           {"f_eyebrow_sad", {}, "f_head/"},
           {"f_glasses", {}, "f_head/"},
           {"f_frontHairs", {0, 0.432f}},
           {"f_frontHairBack", {}, "f_frontHairs/"},
           {"f_frontHair", {}, "f_frontHairs/"},
           {"f_frontHairFront", {}, "f_frontHairs/"},
           {"f_attach"},
           {"f_attach_tex", {}, "f_attach/"},
           {"f_leftArmUpper", {0.0505f, 0.421f}},
           {"f_leftArmUpper_tex", {}, "f_leftArmUpper/"},
           {"f_leftArmLower", {0.137f, 0.3335f}},
           {"f_leftArmLower_tex", {}, "f_leftArmLower/"},
           {"f_leftHand", {0.186f, 0.2415f}},
           {"f_leftHand_opt", {}, "f_leftHand/"},
           {"f_leftHand_opt_tex", {}, "f_leftHand/f_leftHand_opt/"},
           {"f_leftHand_tex", {}, "f_leftHand/"},
           {"f_allbodyOutFront", {0.0125f, 0.2925f}},
           {"f_allbodyOutFront_tex", {}, "f_allbodyOutFront/"},
           {"f_headOutOutFront", {0, 0.433f}},
           {"f_headOutOutFront_tex", {}, "f_headOutOutFront/"},
           {"f_kuwaeFront", {}, "f_head/"},
           {"f_layerFront"},
           {"f_layerFront_tex", {}, "f_layerFront/"}};
}

AvatarBackLayerConfiguration::AvatarBackLayerConfiguration() {
  _type = "back";
  _actionLayer = MovingParts('b');
  _childPartDic = {{"b_head", {"b_frontHairs", "b_backHairs"}},
                   {"b_body", {"b_allbodyOutBack", "b_bodyOutFront", "b_bodyOutBack", "b_allbodyOutOutBack"}},
                   {"b_leftHand", {"b_umbrellaOut", "b_leftHandOutFront", "b_leftHandOutBack"}},
                   {"b_rightArmLower", {"b_rightArmLowerFrontFixOut"}}};
  _list = {{"f_shadow"},
           {"f_shadow_tex", {}, "f_shadow/"},
           {"b_layerFront"},
           {"b_layerFront_tex", {}, "b_layerFront/"},
           {"b_frontHairs", {0, 0.421f}},
           {"b_frontHairFront", {}, "b_frontHairs/"},
           {"b_frontHair", {}, "b_frontHairs/"},
           {"b_frontHairBack", {}, "b_frontHairs/"},
           {"b_bodyOutFront", {0.007f, 0.304f}},
           {"b_bodyOutFront_tex", {}, "b_bodyOutFront/"},
           {"b_bodyOutFront_opt", {}, "b_bodyOutFront/"},
           {"b_leftArmUpper", {-0.0365f, 0.4155f}},
           {"b_leftArmUpper_tex", {}, "b_leftArmUpper/"},
           {"b_leftArmLower", {-0.1095f, 0.3215f}},
           {"b_leftArmLower_tex", {}, "b_leftArmLower/"},
           {"b_leftHandOutFront"},
           {"b_leftHandOutFront_tex", {}, "b_leftHandOutFront/"},
           {"b_leftHand", {-0.142f, 0.2435f}},
           {"b_leftHand_tex", {}, "b_leftHand/"},
           {"b_leftHand_opt", {}, "b_leftHand/"},
           {"b_leftHandOutBack"},
           {"b_leftHandOutBack_tex", {}, "b_leftHandOutBack/"},
           {"b_leftLeg", {-0.0525f, 0.1935f}},
           {"b_leftLeg_tex", {}, "b_leftLeg/"},
           {"b_attach"},
           {"b_attach_tex", {}, "b_attach/"},
           {"b_rightArmLowerFrontFixOut", {0.0885f, 0.2895f}},
           {"b_rightArmLowerFrontFixOut_tex", {}, "b_rightArmLowerFrontFixOut/"},
           {"b_rightArmLowerFront_fix", {}, "b_rightArmLowerFrontFixOut/"},
           {"b_body", {0.007f, 0.304f}},
           {"b_body_tex", {}, "b_body/"},
           {"b_rightLeg", {0.0545f, 0.166f}},
           {"b_rightLeg_tex", {}, "b_rightLeg/"},
           {"b_head", {0, 0.421f}},
           {"b_glassesFront", {}, "b_head/"},
           {"b_kuwaeFront", {}, "b_head/"},
           {"b_beardFront", {}, "b_head/"},
           {"b_face", {}, "b_head/"},
           {"b_underfacepaint", {}, "b_head/"},
           {"b_glassesBack", {}, "b_head/"},
           {"b_middleHair", {}, "b_head/"},
           {"b_rightEar", {}, "b_head/"},
           {"b_rightEaring", {}, "b_head/"},
           {"b_middleHairBack", {}, "b_head/"},
           {"b_beardBack", {}, "b_head/"},
           {"b_bodyOutBack", {0.007f, 0.304f}},
           {"b_bodyOutBack_tex", {}, "b_bodyOutBack/"},
           {"b_rightArmUpper", {0.036f, 0.409f}},
           {"b_rightArmUpper_tex", {}, "b_rightArmUpper/"},
           {"b_rightArmLower", {0.0885f, 0.2895f}},
           {"b_rightArmLower_tex", {}, "b_rightArmLower/"},
           {"b_rightHand", {0.153f, 0.208f}},
           {"b_rightHand_tex", {}, "b_rightHand/"},
           {"b_rightHand_opt", {}, "b_rightHand/"},
           {"b_allbodyOutBack", {0.0125f, 0.2925f}},
           {"b_allbodyOutBack_tex", {}, "b_allbodyOutBack/"},
           {"b_backHairs", {0, 0.421f}},
           {"b_backHair", {}, "b_backHairs/"},
           {"b_backHairBack", {}, "b_backHairs/"},
           {"b_allbodyOutOutBack"},
           {"b_allbodyOutOutBack_tex", {}, "b_allbodyOutOutBack/"},
           {"b_umbrellaOut", {-0.142f, 0.2435f}},
           {"b_umbrellaOut_tex", {}, "b_umbrellaOut/"},
           {"b_umbrella", {}, "b_umbrellaOut/"},
           {"b_layerBack"},
           {"b_layerBack_tex", {}, "b_layerBack/"}};
}

const std::shared_ptr<const IAvatarConfiguration>& AvatarFrontLayerConfiguration::Shared() {
  static const std::shared_ptr<const IAvatarConfiguration> shared = std::make_shared<AvatarFrontLayerConfiguration>();
  return shared;
}

const std::shared_ptr<const IAvatarConfiguration>& AvatarBackLayerConfiguration::Shared() {
  static const std::shared_ptr<const IAvatarConfiguration> shared = std::make_shared<AvatarBackLayerConfiguration>();
  return shared;
}

}  // namespace Halvo
