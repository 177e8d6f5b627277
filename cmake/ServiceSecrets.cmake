# The secrets of the games service stand outside the repository and are built into the game:
#
#   cmake -S . -B build -DSERVICE_SECRETS=/somewhere/secrets.xml
#
# The file looks like content/data/services.xml. Without it, what needs them stays off.
set(SERVICE_SECRETS "" CACHE FILEPATH "Secrets of the games service")
set(secrets "")
if(SERVICE_SECRETS)
  file(READ ${SERVICE_SECRETS} secrets)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${SERVICE_SECRETS})
endif()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/ServiceSecrets.cpp @ONLY
  CONTENT "extern const char* const serviceSecrets;\nconst char* const serviceSecrets = R\"secrets(@secrets@)secrets\";\n")
target_sources(service_backend PRIVATE ${CMAKE_BINARY_DIR}/ServiceSecrets.cpp)
